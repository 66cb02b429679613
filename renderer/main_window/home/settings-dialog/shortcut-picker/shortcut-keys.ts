import { uniqBy } from 'es-toolkit'
import { type DevicePlatform, defaultKeyMappings } from '#shared/devices'

export interface KeyOption {
  /** As it stands in a combination: "Ctrl". */
  readonly key: string
  readonly displayName: string
  readonly isModifier: boolean
}

const modifiers = ['Cmd', 'Ctrl', 'Alt', 'Shift'] as const
const modifierNames = {
  MacOS: { Cmd: 'Command ⌘', Ctrl: 'Control ⌃', Alt: 'Option ⌥', Shift: 'Shift ⇧' },
  others: { Cmd: 'Windows', Ctrl: 'Control', Alt: 'Alt', Shift: 'Shift' },
}

/** Names under which the key table has what combinations call otherwise. */
const combinationNames: Readonly<Record<string, string>> = {
  leftcontrol: 'Ctrl',
  leftalt: 'Alt',
  leftshift: 'Shift',
  pageup: 'PageUp',
  pagedown: 'PageDown',
}
const capitalised = [
  'space',
  'enter',
  'escape',
  'tab',
  'backspace',
  'delete',
  'home',
  'end',
  'up',
  'down',
  'left',
  'right',
]
const sideModifiers = ['leftcmd', 'rightcmd', 'rightalt', 'rightcontrol', 'rightshift']

const nameInCombination = (key: string): string => {
  if (/^(?:[a-z]|f\d+)$/.test(key)) return key.toUpperCase()
  if (capitalised.includes(key)) return key[0]?.toUpperCase() + key.slice(1)
  return combinationNames[key] ?? key
}

/** The keys that are held down while others are pressed. */
export const heldKeyOptions = (platform: DevicePlatform): KeyOption[] => {
  const names = modifierNames[platform === 'MacOS' ? 'MacOS' : 'others']
  return modifiers.map((key) => ({ key, displayName: names[key], isModifier: true }))
}

/** The keys that a shortcut can be made of: first those that are held down, then all others. */
export const keyOptions = (platform: DevicePlatform): KeyOption[] => {
  const held = heldKeyOptions(platform)
  const others = defaultKeyMappings.en
    .filter(({ key }) => !key.startsWith('mouse_'))
    .map(({ key, displayName }) => {
      const name = nameInCombination(key)
      return {
        key: name,
        displayName: displayName === key ? name : displayName,
        isModifier: sideModifiers.includes(key),
      }
    })
  const isHeld = ({ key }: KeyOption) => held.some((option) => option.key.toLowerCase() === key.toLowerCase())
  return uniqBy([...held, ...others.filter((option) => !isHeld(option))], ({ key }) => key)
}

/** What a combination consists of. A key that no list has shows under its own name. */
export const keysOf = (combination: string, options: readonly KeyOption[]): KeyOption[] =>
  [...new Set(combination.split('+').filter(Boolean))].map((key) => {
    const listed = key === 'Command' ? 'Cmd' : key === 'Control' ? 'Ctrl' : key
    return options.find((option) => option.key === listed) ?? { key, displayName: key, isModifier: false }
  })

const weights: Readonly<Record<string, number>> = { Shift: 1, Ctrl: 2, Cmd: 2, Alt: 3 }
const weightOf = ({ key, isModifier }: KeyOption) => weights[key] ?? (isModifier ? 4 : 5)

/** "Shift+Ctrl+K", whatever was chosen first. */
export const combinationOf = (keys: readonly KeyOption[]): string =>
  keys
    .toSorted((a, b) => weightOf(a) - weightOf(b))
    .map(({ key }) => key)
    .join('+')

/** The key of the text that says why these keys are no shortcut; null when they are one, or none are chosen. */
export const problemOf = (keys: readonly KeyOption[]): string | null => {
  if (keys.length === 0) return null
  if (keys.length === 1) return 'common:shortcuts.problems.single'
  return keys.some(({ isModifier }) => isModifier) ? null : 'common:shortcuts.problems.noModifier'
}
