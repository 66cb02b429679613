import koffi from 'koffi'
import type { MouseButton } from '#shared/outputs'

const user = koffi.load('user32.dll')
const send: (count: number, records: Buffer, size: number) => number = user.func(
  'uint32_t __stdcall SendInput(uint32_t count, void *records, int size)',
)
const getMeasure: (which: number) => number = user.func('int __stdcall GetSystemMetrics(int which)')
const getPointer: (out: Buffer) => number = user.func('int __stdcall GetCursorPos(void *out)')

/** A record of the type INPUT, which holds one event of the mouse, as 64-bit Windows lays it out. */
const RECORD_SIZE = 40
const MOVE = 0x0001 | 0x8000 | 0x4000
/** How each button goes down, and up. */
const buttons = {
  left: { down: 0x0002, up: 0x0004 },
  right: { down: 0x0008, up: 0x0010 },
  middle: { down: 0x0020, up: 0x0040 },
} as const
/** What `GetSystemMetrics` tells by these numbers: all screens together, and whether the buttons are swapped. */
const [SCREENS_LEFT, SCREENS_TOP, SCREENS_WIDTH, SCREENS_HEIGHT, SWAPPED] = [76, 77, 78, 79, 23]
/** The pointer moves over all screens as if they had this many places in each direction. */
const PLACES = 65536

export const pointerAt = () => {
  const point = Buffer.alloc(8)
  getPointer(point)
  return { x: point.readInt32LE(0), y: point.readInt32LE(4) }
}

/** Some people use the mouse with their left hand. */
export const isSwapped = (): boolean => getMeasure(SWAPPED) !== 0

/** The button by which people call it, as Windows wants it: whoever has them swapped clicks with the right one. */
const buttonOf = (name: MouseButton) =>
  buttons[name === 'middle' || !isSwapped() ? name : name === 'left' ? 'right' : 'left']

interface MouseEvent {
  readonly flags: number
  /** In pixels, on whatever screen. */
  readonly x?: number
  readonly y?: number
}

/** All at once, with nothing of the person in between. */
const sendEvents = (events: readonly MouseEvent[]): boolean => {
  const placeOf = (at: number, first: number, length: number) => {
    const place = Math.floor(((at - getMeasure(first) + 0.5) * PLACES) / getMeasure(length))
    return Math.min(Math.max(place, 0), PLACES - 1)
  }
  const records = Buffer.alloc(events.length * RECORD_SIZE)
  events.forEach(({ flags, x, y }, at) => {
    if (x !== undefined && y !== undefined) {
      records.writeInt32LE(placeOf(x, SCREENS_LEFT, SCREENS_WIDTH), at * RECORD_SIZE + 8)
      records.writeInt32LE(placeOf(y, SCREENS_TOP, SCREENS_HEIGHT), at * RECORD_SIZE + 12)
    }
    records.writeUInt32LE(flags, at * RECORD_SIZE + 20)
  })
  return send(events.length, records, RECORD_SIZE) === events.length
}

/** Clicks there and brings the pointer back. */
export const clickAt = (x: number, y: number): boolean => {
  const { down, up } = buttonOf('left')
  return sendEvents([{ flags: MOVE, x, y }, { flags: down }, { flags: up }, { flags: MOVE, ...pointerAt() }])
}

export const movePointer = (x: number, y: number): void => void sendEvents([{ flags: MOVE, x, y }])

export const turnButton = (direction: 'down' | 'up', name: MouseButton): void => {
  if (!sendEvents([{ flags: buttonOf(name)[direction] }]))
    throw new Error(`Windows did not let the ${name} button through`)
}
