import type { Input } from 'electron'

export type BrowserShortcut =
  | 'next-tab'
  | 'previous-tab'
  | 'new-tab'
  | 'close-tab'
  | 'reload'
  | 'focus-address'
  | 'zoom-in'
  | 'zoom-out'
  | 'zoom-reset'

const withCommandKey: Readonly<Record<string, BrowserShortcut>> = {
  t: 'new-tab',
  w: 'close-tab',
  r: 'reload',
  l: 'focus-address',
  '=': 'zoom-in',
  '+': 'zoom-in',
  '-': 'zoom-out',
  '0': 'zoom-reset',
}

type Keys = Pick<Input, 'type' | 'key' | 'control' | 'meta' | 'alt' | 'shift'>

/** Signs that are composed, or typed by a program such as ours for somebody who dictates, may come without a name. */
const namelessSigns = ['Process', 'Unidentified', 'Dead']

/** Whether the keys bring something into a field. Others only lead through a page. */
export const isWriting = ({ type, key, control, meta, alt }: Keys): boolean => {
  if (type !== 'keyDown') return false
  const isCommand = (control || meta) && !alt
  return isCommand ? key.toLowerCase() === 'v' : [...key].length === 1 || namelessSigns.includes(key)
}

/** The keys that belong to the browser and not to the page in it. */
export const shortcutOf = (
  { type, key, control, meta, alt, shift }: Keys,
  platform: NodeJS.Platform,
): BrowserShortcut | null => {
  if (type !== 'keyDown') return null
  const name = key.toLowerCase()
  if (name === 'tab' && control) return shift ? 'previous-tab' : 'next-tab'
  if (name === 'f5') return 'reload'
  // On Windows the key AltGr, which writes signs such as "@", is Control and Alt in one.
  const isCommand = (platform === 'darwin' ? meta : control) && !alt
  return (isCommand && withCommandKey[name]) || null
}
