import { MissingKeyError } from './missing-key.ts'

/** A record of the type INPUT, which holds one keyboard event, as 64-bit Windows lays it out. */
export const RECORD_SIZE = 40
const KEYBOARD = 1
const EXTENDED = 1
export const KEY_UP = 2

/** Writes an event: the key's number, its place on the keyboard, and how it is meant. */
export const writeKey = (records: Buffer, at: number, key: number, place: number, flags: number): void => {
  records.writeUInt32LE(KEYBOARD, at)
  records.writeUInt16LE(key, at + 8)
  records.writeUInt16LE(place, at + 10)
  records.writeUInt32LE(flags, at + 12)
}

/** By Windows' numbers. */
const plainKeys: Readonly<Record<string, number>> = {
  backspace: 0x08,
  tab: 0x09,
  return: 0x0d,
  pause: 0x13,
  caps_lock: 0x14,
  escape: 0x1b,
  space: 0x20,
  multiply: 0x6a,
  add: 0x6b,
  subtract: 0x6d,
  numpad_decimal: 0x6e,
  scroll_lock: 0x91,
  shift: 0xa0,
  right_shift: 0xa1,
  control: 0xa2,
  alt: 0xa4,
}
/** Those that came to the keyboard later. Without a word about that, some would be their older neighbours. */
const extendedKeys: Readonly<Record<string, number>> = {
  enter: 0x0d,
  pageup: 0x21,
  pagedown: 0x22,
  end: 0x23,
  home: 0x24,
  left: 0x25,
  up: 0x26,
  right: 0x27,
  down: 0x28,
  printscreen: 0x2c,
  insert: 0x2d,
  delete: 0x2e,
  win: 0x5b,
  right_win: 0x5c,
  menu: 0x5d,
  divide: 0x6f,
  num_lock: 0x90,
  right_control: 0xa3,
  right_alt: 0xa5,
}
/** The keys that have these signs in the United States. Elsewhere some signs need a second key. */
const signKeys: Readonly<Record<string, number>> = {
  ';': 0xba,
  '=': 0xbb,
  ',': 0xbc,
  '-': 0xbd,
  '.': 0xbe,
  '/': 0xbf,
  '`': 0xc0,
  '[': 0xdb,
  '\\': 0xdc,
  ']': 0xdd,
  "'": 0xde,
}
const [NUMPAD_0, F1] = [0x60, 0x70]

type Ask = (...values: readonly (number | Buffer | null)[]) => number

/**
 * Presses keys as the program in front knows them. The automation library takes the layout with which this process has
 * begun: after a change from one language to another, "z" would be "y" there.
 */
export const openKeys = (library: { func(definition: string): never }) => {
  const send: Ask = library.func('uint32_t __stdcall SendInput(uint32_t count, void *records, int size)')
  const getFront: Ask = library.func('intptr_t __stdcall GetForegroundWindow()')
  const getThread: Ask = library.func(
    'uint32_t __stdcall GetWindowThreadProcessId(intptr_t window, void *process)',
  )
  const getLayout: Ask = library.func('intptr_t __stdcall GetKeyboardLayout(uint32_t thread)')
  const findSign: Ask = library.func('int16_t __stdcall VkKeyScanExW(uint16_t sign, intptr_t layout)')
  const findPlace: Ask = library.func(
    'uint32_t __stdcall MapVirtualKeyExW(uint32_t key, uint32_t what, intptr_t layout)',
  )
  /** What went down must go up, also when the layout has changed meanwhile. */
  const down = new Map<string, number>()

  const numberOf = (name: string, layout: number): number | undefined => {
    // Letters and digits are their own numbers, wherever they lie.
    if (/^[a-z\d]$/.test(name)) return name.toUpperCase().charCodeAt(0)
    const [, row, index] = /^(f|numpad_)(\d+)$/.exec(name) ?? []
    if (row) return row === 'f' ? F1 + Number(index) - 1 : NUMPAD_0 + Number(index)
    const sign = name.length === 1 ? findSign(name.charCodeAt(0), layout) : -1
    // The upper half tells which other keys the sign needs.
    return sign > 0 && sign < 0x100 ? sign : (signKeys[name] ?? plainKeys[name] ?? extendedKeys[name])
  }

  return {
    keyToggle: (name: string, direction: 'down' | 'up'): void => {
      const layout = getLayout(getThread(getFront(), null))
      const key = down.get(name) ?? numberOf(name, layout)
      if (key === undefined) throw new MissingKeyError(`Windows has no key "${name}"`)
      const record = Buffer.alloc(RECORD_SIZE)
      const flags = (name in extendedKeys ? EXTENDED : 0) | (direction === 'up' ? KEY_UP : 0)
      writeKey(record, 0, key, findPlace(key, 0, layout), flags)
      if (send(1, record, RECORD_SIZE) !== 1) throw new Error(`Windows did not let the key "${name}" through`)
      if (direction === 'down') down.set(name, key)
      else down.delete(name)
    },
  }
}
