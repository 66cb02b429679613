import { type AccessibilityBus, type Ref, SCREEN_COORDINATES } from './accessibility-bus.ts'
import type { Area } from './window-system.ts'

export const centreOf = ({ x, y, width, height }: Area) => ({
  x: Math.round(x + width / 2),
  y: Math.round(y + height / 2),
})

/** Where the element is on the screen; null when it takes no room there. */
export const areaOfRef = async (bus: AccessibilityBus, ref: Ref): Promise<Area | null> => {
  const extents = await bus.call<number[]>(ref, 'Component', 'GetExtents', 'u', [SCREEN_COORDINATES])
  const [x = 0, y = 0, width = 0, height = 0] = extents
  return width > 0 && height > 0 ? { x, y, width, height } : null
}
