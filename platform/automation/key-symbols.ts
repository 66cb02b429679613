/** The X server's number for each key that the automation library names. Letters and signs are characters. */
const named: Readonly<Record<string, number>> = {
  backspace: 0xff08,
  tab: 0xff09,
  return: 0xff0d,
  pause: 0xff13,
  scroll_lock: 0xff14,
  escape: 0xff1b,
  home: 0xff50,
  left: 0xff51,
  up: 0xff52,
  right: 0xff53,
  down: 0xff54,
  pageup: 0xff55,
  pagedown: 0xff56,
  end: 0xff57,
  printscreen: 0xff61,
  insert: 0xff63,
  menu: 0xff67,
  num_lock: 0xff7f,
  enter: 0xff8d,
  multiply: 0xffaa,
  add: 0xffab,
  subtract: 0xffad,
  numpad_decimal: 0xffae,
  divide: 0xffaf,
  numpad_0: 0xffb0,
  f1: 0xffbe,
  shift: 0xffe1,
  right_shift: 0xffe2,
  control: 0xffe3,
  right_control: 0xffe4,
  caps_lock: 0xffe5,
  alt: 0xffe9,
  right_alt: 0xffea,
  win: 0xffeb,
  right_win: 0xffec,
  delete: 0xffff,
  space: 0x20,
}

/** Keys of which there are several in a row. */
const rows = [
  { pattern: /^f([1-9]|1\d|2[0-4])$/, first: 'f1', offset: 1 },
  { pattern: /^numpad_(\d)$/, first: 'numpad_0', offset: 0 },
] as const

export const symbolOfCharacter = (character: string): number => {
  if (character === '\t') return 0xff09
  if (character === '\n') return 0xff0d
  const code = character.codePointAt(0) ?? 0
  return code < 0x100 ? code : 0x1000000 + code
}

/** The same error as the library's for a key that it doesn't know. */
export const symbolOfKey = (name: string): number => {
  const symbol = named[name]
  if (symbol !== undefined) return symbol
  for (const { pattern, first, offset } of rows) {
    const number = pattern.exec(name)?.[1]
    if (number !== undefined) return (named[first] ?? 0) + Number(number) - offset
  }
  if ([...name].length !== 1) throw new Error('Invalid key code specified.')
  return symbolOfCharacter(name)
}
