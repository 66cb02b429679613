import type { DevicePlatform } from '../device.ts'

interface Key {
  readonly key: string
  /** Other names by which profiles and programs know it. */
  readonly alternateKeys?: readonly string[]
  /** The only system that has it. */
  readonly platform?: DevicePlatform
  readonly icon?: string
}

const plain = (names: readonly string[]): Key[] => names.map((key) => ({ key }))
const numbered = (prefix: string, from: number, to: number): string[] =>
  Array.from({ length: to - from + 1 }, (_, index) => `${prefix}${from + index}`)

/** Every key that a profile can press, a mouse's and a gamepad's buttons among them. */
export const keyNames: readonly Key[] = [
  { key: 'space', alternateKeys: ['spacebar'] },
  { key: 'enter', alternateKeys: ['return'] },
  { key: 'escape', alternateKeys: ['esc'] },
  ...plain(['tab', 'backspace']),
  { key: 'delete', alternateKeys: ['del'] },
  ...plain(['home', 'end']),
  { key: 'pageup', alternateKeys: ['page_up', 'pgup'] },
  { key: 'pagedown', alternateKeys: ['page_down', 'pgdn'] },
  { key: 'up', alternateKeys: ['arrowup'] },
  { key: 'down', alternateKeys: ['arrowdown'] },
  { key: 'left', alternateKeys: ['arrowleft'] },
  { key: 'right', alternateKeys: ['arrowright'] },

  { key: 'ctrl', alternateKeys: ['control'] },
  { key: 'alt', alternateKeys: ['option'] },
  ...plain(['shift']),
  { key: 'cmd', alternateKeys: ['command', 'windows', 'win', 'meta', 'super'] },
  { key: 'fn', platform: 'MacOS' },
  { key: 'leftcontrol', alternateKeys: ['leftctrl'] },
  { key: 'rightcontrol', alternateKeys: ['rightctrl'] },
  { key: 'leftalt', alternateKeys: ['leftoption'] },
  { key: 'rightalt', alternateKeys: ['rightoption', 'altgr'] },
  ...plain(['leftshift', 'rightshift']),
  { key: 'leftcmd', alternateKeys: ['leftcommand', 'leftwindows', 'leftsuper'] },
  { key: 'rightcmd', alternateKeys: ['rightcommand', 'rightwindows', 'rightsuper'] },

  ...plain([...'abcdefghijklmnopqrstuvwxyz0123456789']),
  { key: '`', alternateKeys: ['backtick', 'grave'] },
  { key: '-', alternateKeys: ['minus', 'hyphen'] },
  { key: '=', alternateKeys: ['equal', 'equals'] },
  { key: '[', alternateKeys: ['leftbrace'] },
  { key: ']', alternateKeys: ['rightbrace'] },
  { key: '\\', alternateKeys: ['backslash'] },
  { key: ';', alternateKeys: ['semicolon'] },
  { key: "'", alternateKeys: ['singlequote', 'apostrophe'] },
  { key: ',', alternateKeys: ['comma'] },
  { key: '.', alternateKeys: ['period', 'dot'] },
  { key: '/', alternateKeys: ['slash'] },

  ...plain(numbered('f', 1, 24)),
  { key: 'capslock', alternateKeys: ['caps'] },
  { key: 'insert', alternateKeys: ['ins'], platform: 'Windows' },
  { key: 'printscreen', alternateKeys: ['print'], platform: 'Windows' },
  { key: 'scrolllock', platform: 'Windows' },
  { key: 'pausebreak', platform: 'Windows' },
  { key: 'numlock', platform: 'Windows' },
  { key: 'menu', alternateKeys: ['contextmenu'], platform: 'Windows' },

  ...plain(numbered('numpad_', 0, 9)),
  ...plain([
    'numpad_add',
    'numpad_subtract',
    'numpad_multiply',
    'numpad_divide',
    'numpad_decimal',
    'numpad_enter',
  ]),

  ...['mouse_left', 'mouse_right', 'mouse_middle'].map((key) => ({ key, icon: 'mouse' })),
  ...numbered('gamepad_button_', 1, 16).map((key) => ({ key, icon: 'game' })),
]

const keysByName = new Map(
  keyNames.flatMap(({ key, alternateKeys = [] }) => [key, ...alternateKeys].map((name) => [name, key])),
)

/** The key's own name, for any name by which profiles and programs know it; case doesn't matter. */
export const canonicalKey = (name: string): string => {
  const lower = name.toLowerCase()
  return keysByName.get(lower) ?? lower
}
