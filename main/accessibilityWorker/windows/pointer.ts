import koffi from 'koffi'

const user = koffi.load('user32.dll')
const send: (count: number, records: Buffer, size: number) => number = user.func(
  'uint32_t __stdcall SendInput(uint32_t count, void *records, int size)',
)
const getMeasure: (which: number) => number = user.func('int __stdcall GetSystemMetrics(int which)')
const getPointer: (out: Buffer) => number = user.func('int __stdcall GetCursorPos(void *out)')

/** A record of the type INPUT, which holds one event of the mouse, as 64-bit Windows lays it out. */
const RECORD_SIZE = 40
const MOVE = 0x0001 | 0x8000 | 0x4000
const LEFT = [0x0002, 0x0004] as const
const RIGHT = [0x0008, 0x0010] as const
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

/** Clicks there and brings the pointer back, with no movement of the person in between. */
export const clickAt = (x: number, y: number): boolean => {
  const before = pointerAt()
  const placeOf = (at: number, first: number, length: number) =>
    Math.floor(((at - getMeasure(first) + 0.5) * PLACES) / getMeasure(length))
  const [down, up] = isSwapped() ? RIGHT : LEFT
  const events = [
    { flags: MOVE, x, y },
    { flags: down, x, y },
    { flags: up, x, y },
    { flags: MOVE, ...before },
  ]
  const records = Buffer.alloc(events.length * RECORD_SIZE)
  events.forEach(({ flags, ...point }, at) => {
    records.writeInt32LE(placeOf(point.x, SCREENS_LEFT, SCREENS_WIDTH), at * RECORD_SIZE + 8)
    records.writeInt32LE(placeOf(point.y, SCREENS_TOP, SCREENS_HEIGHT), at * RECORD_SIZE + 12)
    records.writeUInt32LE(flags, at * RECORD_SIZE + 20)
  })
  return send(events.length, records, RECORD_SIZE) === events.length
}
