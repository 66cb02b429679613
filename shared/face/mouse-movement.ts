import type { ExpressionSettings } from '#shared/devices'

/** With which movement of the head somebody moves the pointer. */
export type MouseMovementType = 'tilt' | 'turn' | 'lean'
type Settings = Partial<ExpressionSettings>

export const getMouseMovementType = ({ mouseMoveLeftExpression = '' }: Settings): MouseMovementType => {
  const left = mouseMoveLeftExpression.toLowerCase()
  if (left.includes('turn')) return 'turn'
  return left.includes('lean') ? 'lean' : 'tilt'
}

/** Whether the pointer goes against the head. It goes up when the head goes back. */
export const getMouseMovementSettings = (settings: Settings) => ({
  isXInverted: settings.mouseMoveLeftExpression?.toLowerCase().includes('right') ?? false,
  isYInverted: settings.mouseMoveUpExpression?.toLowerCase().includes('forward') ?? false,
})

/** What moves the pointer across, and nothing else. */
export const moveAcross = (type: MouseMovementType, isInverted: boolean): Settings => ({
  mouseMoveLeftExpression: `head_${type}_${isInverted ? 'right' : 'left'}`,
  mouseMoveRightExpression: `head_${type}_${isInverted ? 'left' : 'right'}`,
})

/** What moves the pointer up and down. A head that turns goes neither way, so it is tilted for that. */
export const moveUpAndDown = (type: MouseMovementType, isInverted: boolean): Settings => {
  const movement = type === 'lean' ? 'lean' : 'tilt'
  return {
    mouseMoveUpExpression: `head_${movement}_${isInverted ? 'forward' : 'back'}`,
    mouseMoveDownExpression: `head_${movement}_${isInverted ? 'back' : 'forward'}`,
  }
}

/** Moves the pointer with another movement, the same way round as before. */
export const applyMouseMovementSettings = (settings: Settings, type: MouseMovementType): Settings => {
  const { isXInverted, isYInverted } = getMouseMovementSettings(settings)
  return { ...settings, ...moveAcross(type, isXInverted), ...moveUpAndDown(type, isYInverted) }
}
