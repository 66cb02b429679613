import { type Clock, systemClock } from '#shared/lib'
import type { MouseButton } from '#shared/outputs'
import type { LibraryHandle } from './mac-layout.ts'

type Address = bigint | null
type Point = Readonly<Record<'x' | 'y', number>>

/** macOS' numbers for a button, and for what happens to it. */
const buttons = {
  left: { number: 0, down: 1, up: 2 },
  right: { number: 1, down: 3, up: 4 },
  middle: { number: 2, down: 25, up: 26 },
} as const
const CLICK_COUNT = 1
const DOUBLE_CLICK_MS = 500
/** A pointer that somebody moves with their head never quite stands still. */
const SAME_PLACE = 5

/**
 * Presses the mouse's buttons. macOS leaves it to whoever does that to tell a double click from two, and the
 * automation library measures how long this process has worked between them, not how much time has passed.
 */
export const openMacMouse = (
  koffi: Pick<typeof import('koffi'), 'struct'>,
  services: LibraryHandle,
  source: Address,
  post: (event: Address, flags: number) => void,
  flagsHeld: () => number,
  clock: Clock = systemClock,
) => {
  const point = koffi.struct({ x: 'double', y: 'double' })
  const createPlain: (from: Address) => Address = services.func('void *CGEventCreate(void *source)')
  const locationOf: (event: Address) => Point = services.func('CGEventGetLocation', point, ['void *'])
  const create: (from: Address, type: number, at: Point, button: number) => Address = services.func(
    'CGEventCreateMouseEvent',
    'void *',
    ['void *', 'uint32_t', point, 'uint32_t'],
  )
  const setField: (event: Address, field: number, value: number) => void = services.func(
    'void CGEventSetIntegerValueField(void *event, uint32_t field, int64_t value)',
  )
  const release: (value: Address) => void = services.func('void CFRelease(void *value)')
  let last = { name: '', x: 0, y: 0, time: Number.NEGATIVE_INFINITY, count: 0 }

  return {
    mouseToggle: (direction: 'down' | 'up', name: MouseButton): void => {
      const now = createPlain(null)
      const { x, y } = locationOf(now)
      release(now)
      const time = clock.now()
      if (direction === 'down') {
        const isAgain =
          name === last.name &&
          time - last.time < DOUBLE_CLICK_MS &&
          Math.hypot(x - last.x, y - last.y) < SAME_PLACE
        last = { name, x, y, time, count: isAgain ? last.count + 1 : 1 }
      }
      const { number, [direction]: type } = buttons[name]
      const event = create(source, type, { x, y }, number)
      setField(event, CLICK_COUNT, name === last.name ? last.count : 1)
      post(event, flagsHeld())
    },
  }
}
