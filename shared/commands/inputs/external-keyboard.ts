/** A key of an external keyboard, which serves as an input. */
export interface ExternalKeyboardControl {
  readonly value: string
  /** The key's label as it is printed. */
  readonly title: string
  readonly translationKey?: string
  readonly isExternalKeyboard: true
}

export const externalKeyboardPrefix = 'keyboard_'

const key = (name: string, title = name, translation?: string): ExternalKeyboardControl => ({
  value: externalKeyboardPrefix + name,
  title,
  ...(translation && { translationKey: `common:keys.${translation}` }),
  isExternalKeyboard: true,
})
const keys = (names: string): ExternalKeyboardControl[] => [...names].map((name) => key(name))

/** Profiles hold these ids, so brace and bracket keep the names they were once given the wrong way round. */
export const ExternalKeyboardControlDescription: readonly ExternalKeyboardControl[] = [
  key('backtick', '`'),
  ...keys('1234567890'),
  key('minus', '-'),
  key('equal', '='),
  key('backspace', 'Backspace', 'backspace'),
  key('delete', 'Delete'),
  key('tab', 'Tab'),
  ...keys('qwertyuiop'),
  key('leftbrace', '['),
  key('rightbrace', ']'),
  key('capslock', 'Caps', 'caps'),
  ...keys('asdfghjkl'),
  key('semicolon', ';'),
  key('singlequote', "'"),
  key('enter', 'Enter', 'enter'),
  key('shift', 'Left Shift', 'leftShift'),
  ...keys('zxcvbnm'),
  key('comma', ','),
  key('period', '.'),
  key('slash', '/'),
  key('controls', 'Left Ctrl', 'leftCtrl'),
  key('command', 'Command', 'command'),
  key('alt', 'Left Alt', 'leftAlt'),
  key('space', 'Space Bar', 'space'),
  key('left', 'Left Arrow', 'left'),
  key('up', 'Up Arrow'),
  key('down', 'Down Arrow'),
  key('right', 'Right Arrow'),
  key('tilde', '~'),
  key('at', '@'),
  key('pound', '#'),
  key('dollar', '$'),
  key('percent', '%'),
  key('caret', '^'),
  key('ampersand', '&'),
  key('asterisk', '*'),
  key('leftparenthesis', '('),
  key('rightparenthesis', ')'),
  key('underscore', '_'),
  key('plus', '+'),
  key('leftbracket', '{'),
  key('rightbracket', '}'),
  key('backslash', '\\'),
  key('pipe', '|'),
  key('colon', ':'),
  key('quote', '"'),
  key('lessthan', '<'),
  key('greaterthan', '>'),
  key('question', '?'),
  key('escape', 'Escape'),
  ...Array.from({ length: 12 }, (_, index) => key(`f${index + 1}`, `F${index + 1}`)),
]
