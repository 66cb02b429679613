/** Modifiers by their names in an accelerator, as bits of the window system. */
const modifiers: Readonly<Record<string, number>> = {
  alt: 8,
  altgr: 128,
  cmd: 64,
  cmdorctrl: 4,
  command: 64,
  commandorcontrol: 4,
  control: 4,
  ctrl: 4,
  meta: 64,
  option: 8,
  shift: 1,
  super: 64,
}

/** Symbols of keys that have no character. */
const symbols: Readonly<Record<string, number>> = {
  backspace: 0xff08,
  capslock: 0xffe5,
  delete: 0xffff,
  down: 0xff54,
  end: 0xff57,
  enter: 0xff0d,
  esc: 0xff1b,
  escape: 0xff1b,
  home: 0xff50,
  insert: 0xff63,
  left: 0xff51,
  medianexttrack: 0x1008ff17,
  mediaplaypause: 0x1008ff14,
  mediaprevioustrack: 0x1008ff16,
  mediastop: 0x1008ff15,
  numadd: 0xffab,
  numdec: 0xffae,
  numdiv: 0xffaf,
  numlock: 0xff7f,
  nummult: 0xffaa,
  numsub: 0xffad,
  pagedown: 0xff56,
  pageup: 0xff55,
  plus: 0x2b,
  printscreen: 0xff61,
  return: 0xff0d,
  right: 0xff53,
  scrolllock: 0xff14,
  space: 0x20,
  tab: 0xff09,
  up: 0xff52,
  volumedown: 0x1008ff11,
  volumemute: 0x1008ff12,
  volumeup: 0x1008ff13,
}

const symbolOf = (name: string): number | undefined => {
  const functionKey = /^f([1-9]|1\d|2[0-4])$/.exec(name)?.[1]
  if (functionKey) return 0xffbd + Number(functionKey)
  const digit = /^num([0-9])$/.exec(name)?.[1]
  if (digit) return 0xffb0 + Number(digit)
  return symbols[name] ?? (name.length === 1 ? name.charCodeAt(0) : undefined)
}

export interface KeyPress {
  readonly keycode: number
  readonly modifiers: number
}

/** The key and modifiers of an accelerator such as "CommandOrControl+Shift+K", if this keyboard has them. */
export const keyPressOf = (
  accelerator: string,
  keys: ReadonlyMap<number, readonly number[]>,
): KeyPress | undefined => {
  const parts = accelerator.toLowerCase().split(/(?<=[^+])\+/)
  const symbol = symbolOf(parts.pop() ?? '')
  const bits = parts.map((part) => modifiers[part])
  if (symbol === undefined || bits.includes(undefined)) return undefined
  for (const [keycode, row] of keys)
    if (row[0] === symbol || row[1] === symbol)
      return { keycode, modifiers: bits.reduce<number>((sum, bit) => sum | (bit ?? 0), 0) }
  return undefined
}
