import type { PanelPosition } from '#shared/settings'
import { borderRadius } from '#shared/theme'

type Side = 'top' | 'right' | 'bottom' | 'left'

/** In the order in which CSS names them. */
const corners = [
  ['top', 'left'],
  ['top', 'right'],
  ['bottom', 'right'],
  ['bottom', 'left'],
] as const satisfies (readonly [Side, Side])[]

/** The sides at the two ends of the panel's edge of the screen. */
const endsOf = (position: PanelPosition): readonly [Side, Side] =>
  position === 'left' || position === 'right' ? ['top', 'bottom'] : ['left', 'right']

/**
 * A tab that is square where it touches the edge of the screen. Near an end of the edge all of its corners
 * towards the middle are round. What is at work makes it a full circle.
 */
export const shapeOf = (position: PanelPosition, offsetPercent: number, isActive: boolean): string => {
  const [start, end] = endsOf(position)
  const towardsMiddle = offsetPercent >= 70 ? start : offsetPercent <= 30 ? end : null
  return corners
    .map((sides: readonly Side[]) => {
      const isSquare = sides.includes(position) && !(towardsMiddle && sides.includes(towardsMiddle))
      return isSquare && !isActive ? borderRadius.panelEdge : borderRadius.round
    })
    .join(' ')
}
