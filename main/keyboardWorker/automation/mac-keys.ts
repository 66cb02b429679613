import { MissingKeyError } from './missing-key.ts'

/** What macOS says with an event about the keys that are held with it, and about the part of the keyboard. */
const [SHIFT, CONTROL, OPTION, COMMAND] = [0x20000, 0x40000, 0x80000, 0x100000]
const [NUMPAD, FUNCTION] = [0x200000, 0x800000]

interface Key {
  /** macOS' number for its place on the keyboard. */
  readonly place: number
  readonly flags?: number
}

const inOrder = (prefix: string, first: number, places: readonly number[], flags: number) =>
  places.map((place, at): [string, Key] => [`${prefix}${first + at}`, { place, flags }])

const modifiers = new Map<string, Key>([
  ['shift', { place: 0x38, flags: SHIFT }],
  ['right_shift', { place: 0x3c, flags: SHIFT }],
  ['control', { place: 0x3b, flags: CONTROL }],
  ['right_control', { place: 0x3e, flags: CONTROL }],
  ['alt', { place: 0x3a, flags: OPTION }],
  ['right_alt', { place: 0x3d, flags: OPTION }],
  ['cmd', { place: 0x37, flags: COMMAND }],
  ['right_cmd', { place: 0x36, flags: COMMAND }],
  ['fn', { place: 0x3f, flags: FUNCTION }],
])

/** Without their flags macOS doesn't know its own shortcuts with the arrows and the function keys. */
const others = new Map<string, Key>([
  ['return', { place: 0x24 }],
  ['tab', { place: 0x30 }],
  ['space', { place: 0x31 }],
  ['backspace', { place: 0x33 }],
  ['escape', { place: 0x35 }],
  ['caps_lock', { place: 0x39 }],
  ['left', { place: 0x7b, flags: NUMPAD | FUNCTION }],
  ['right', { place: 0x7c, flags: NUMPAD | FUNCTION }],
  ['down', { place: 0x7d, flags: NUMPAD | FUNCTION }],
  ['up', { place: 0x7e, flags: NUMPAD | FUNCTION }],
  ['home', { place: 0x73, flags: FUNCTION }],
  ['pageup', { place: 0x74, flags: FUNCTION }],
  ['delete', { place: 0x75, flags: FUNCTION }],
  ['end', { place: 0x77, flags: FUNCTION }],
  ['pagedown', { place: 0x79, flags: FUNCTION }],
  ['numpad_decimal', { place: 0x41, flags: NUMPAD }],
  ['multiply', { place: 0x43, flags: NUMPAD }],
  ['add', { place: 0x45, flags: NUMPAD }],
  ['divide', { place: 0x4b, flags: NUMPAD }],
  ['enter', { place: 0x4c, flags: NUMPAD }],
  ['subtract', { place: 0x4e, flags: NUMPAD }],
  ...inOrder('numpad_', 0, [0x52, 0x53, 0x54, 0x55, 0x56, 0x57, 0x58, 0x59, 0x5b, 0x5c], NUMPAD),
  ...inOrder('f', 1, [0x7a, 0x78, 0x63, 0x76, 0x60, 0x61, 0x62, 0x64, 0x65, 0x6d], FUNCTION),
  ...inOrder('f', 11, [0x67, 0x6f, 0x69, 0x6b, 0x71, 0x6a, 0x40, 0x4f, 0x50, 0x5a], FUNCTION),
])

/**
 * Presses keys. The automation library remembers the layout that it has found first, and ends the process where the
 * person writes with an input method.
 */
export const openMacKeys = (
  post: (place: number, isDown: boolean, flags: number) => void,
  /** Of a key by its sign; below 0 when there is none. */
  placeOf: (sign: string) => number,
) => {
  const held = new Set<string>()
  /** What went down must go up, also when the layout has changed meanwhile. */
  const down = new Map<string, Key>()
  const find = (name: string): Key => {
    const key = down.get(name) ?? modifiers.get(name) ?? others.get(name)
    if (key) return key
    const place = name.length === 1 ? placeOf(name) : -1
    if (place < 0) throw new MissingKeyError(`macOS has no key "${name}"`)
    return { place }
  }
  const flagsHeld = () => [...held].reduce((flags, name) => flags | (modifiers.get(name)?.flags ?? 0), 0)
  return {
    /** Of the modifiers that are down. */
    flagsHeld,
    keyToggle: (name: string, direction: 'down' | 'up'): void => {
      const isDown = direction === 'down'
      const key = find(name)
      if (isDown) down.set(name, key)
      else down.delete(name)
      if (modifiers.has(name) && isDown) held.add(name)
      else held.delete(name)
      post(key.place, isDown, flagsHeld() | (modifiers.has(name) ? 0 : (key.flags ?? 0)))
    },
  }
}
