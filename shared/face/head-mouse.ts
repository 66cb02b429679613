import { mouseMovePrefix } from '#shared/commands'
import { defaultExpressionSettings, type ExpressionSettings } from '#shared/devices'
import type { FaceCommandEntry } from './detect-commands.ts'
import { getLeanDistance, getPitchDistance, getTiltDistance, getTurnDistance } from './measures.ts'
import type { TrackedFace } from './tracked-face.ts'
import { getTriggerValueFromExpressionControl as trigger } from './trigger-values.ts'

export const FallbackMouseSpeed = 25
export const SpeedBoostMouseSpeed = 3
export const DynamicGlideMouseSpeed = 1
/** So many milliseconds until a head that is held still has gained speed once more. */
export const FallbackAccelerationMultiplier = 800

/** A command that moves the pointer by so many pixels. */
export const MouseMoveControl = (x: number, y: number, z: number): string =>
  `${mouseMovePrefix}(${x},${y},${z})`

export const getDefaultMouseSpeed = (mode: string | null | undefined): number => {
  if (mode === 'SpeedBoost') return SpeedBoostMouseSpeed
  return mode === 'DynamicGlide' ? DynamicGlideMouseSpeed : FallbackMouseSpeed
}

type Settings = Partial<ExpressionSettings> | null | undefined
type Direction =
  'mouseMoveLeftExpression' | 'mouseMoveRightExpression' | 'mouseMoveUpExpression' | 'mouseMoveDownExpression'

/** Speeds are pixels in so many milliseconds, however often pictures come. */
const STEP_MS = 50
/** After a longer pause the pointer goes on gently; it doesn't jump. */
const LONGEST_STEP_MS = 200
/** In pixels a second; faster, nobody can follow it. */
export const FallbackMaximumSpeed = 2000

const curves = {
  Linear: (gains: number) => 1 + gains,
  Exponential: (gains: number) => 2 ** gains,
  SubLinear: (gains: number) => 1 + Math.sqrt(gains),
}

/** How far past its trigger the head is: in degrees, or in percent of the face's size. */
const excess = (id: string, face: TrackedFace, baseline: TrackedFace, settings: Settings): number => {
  const limit = trigger(id, settings)
  if (id.startsWith('head_turn')) return Math.abs(getTurnDistance(face, baseline)) - limit
  if (id === 'head_tilt_left' || id === 'head_tilt_right')
    return Math.abs(getTiltDistance(face, baseline)) - limit
  if (id.startsWith('head_tilt')) return Math.abs(getPitchDistance(face, baseline)) - limit
  const width = face.boundingBox?.width ?? 0
  return width === 0 ? 0 : (100 * getLeanDistance(face, baseline)) / width - 100 / limit
}

/** How the head moves the pointer at this moment, as a command; null when it doesn't. */
export const getMouseMoveCommand = (
  face: TrackedFace,
  baseline: TrackedFace,
  activeIds: readonly string[],
  settings: Settings,
  entries: readonly FaceCommandEntry[],
  previousFace: TrackedFace | null | undefined,
): string | null => {
  const mode = settings?.mouseMoveMode
  if (!settings || !mode || mode === 'Off') return null
  const elapsed = previousFace ? face.seenAt - previousFace.seenAt : STEP_MS
  const steps = Math.min(Math.max(elapsed, 0), LONGEST_STEP_MS) / STEP_MS
  const speed = settings.mouseMoveSpeed ?? getDefaultMouseSpeed(mode)
  const fastest = ((settings.mouseMoveMaximumSpeed ?? FallbackMaximumSpeed) * STEP_MS) / 1000

  /** Not every device has stored with which movements the pointer goes where. */
  const pixelsFor = (direction: Direction): number => {
    const id = settings[direction] ?? defaultExpressionSettings[direction]
    if (!activeIds.includes(id)) return 0
    let factor = 1
    if (mode === 'DynamicGlide') factor = Math.max(1, excess(id, face, baseline, settings))
    if (mode === 'SpeedBoost') {
      const since = entries.find(({ command }) => command === id)?.timestamp ?? face.seenAt
      const gains =
        Math.max(0, face.seenAt - since) /
        (settings.mouseMoveAccelerationRate || FallbackAccelerationMultiplier)
      factor = curves[settings.mouseMoveAccelerationCurve ?? 'Linear'](gains)
    }
    return Math.max(1, Math.round(Math.min(speed * factor, fastest) * steps))
  }

  const x = pixelsFor('mouseMoveRightExpression') - pixelsFor('mouseMoveLeftExpression')
  const y = pixelsFor('mouseMoveDownExpression') - pixelsFor('mouseMoveUpExpression')
  if (x === 0 && y === 0) return null
  if (!settings.isMouseMoveLinear) return MouseMoveControl(x, y, 0)
  return Math.abs(x) >= Math.abs(y) ? MouseMoveControl(x, 0, 0) : MouseMoveControl(0, y, 0)
}
