import type { HeldModifiers } from '#main/control/shortcuts'
import { canonicalKey } from '#shared/devices/key-names'
import type { RecordedKey } from '#shared/recorder'

type Modifier = NonNullable<RecordedKey['modifiers']>[number]
/** A key has one of these, or none when nothing is known of it. */
type Meaning = Pick<RecordedKey, 'char' | 'keyName'>

/** Rows of a US keyboard: the hook's number of the first key, what the keys type, and what they type with Shift. */
const rows: readonly (readonly [code: number, plain: string, shifted: string])[] = [
  [2, '1234567890-=', '!@#$%^&*()_+'],
  [16, 'qwertyuiop[]', 'QWERTYUIOP{}'],
  [30, "asdfghjkl;'`", 'ASDFGHJKL:"~'],
  [43, '\\zxcvbnm,./', '|ZXCVBNM<>?'],
  [57, ' ', ' '],
  // The keypad, which types the same with Shift.
  [55, '*', '*'],
  [71, '789-456+1230.', '789-456+1230.'],
  [3637, '/', '/'],
]

const names: Readonly<Record<number, string>> = {
  1: 'Escape',
  14: 'Backspace',
  15: 'Tab',
  28: 'Enter',
  58: 'CapsLock',
  87: 'F11',
  88: 'F12',
  3612: 'Enter',
  3655: 'Home',
  3657: 'PageUp',
  3663: 'End',
  3665: 'PageDown',
  3666: 'Insert',
  3667: 'Delete',
  57416: 'ArrowUp',
  57419: 'ArrowLeft',
  57421: 'ArrowRight',
  57424: 'ArrowDown',
  ...Object.fromEntries(Array.from({ length: 10 }, (_, at) => [59 + at, `F${at + 1}`])),
}

const modifierCodes: ReadonlySet<number> = new Set([29, 3613, 56, 3640, 42, 54, 3675, 3676])

/** What a key of the input hook means; null for modifiers, which mean nothing alone. */
export const resolveKey = (code: number, isShifted: boolean): Meaning | null => {
  if (modifierCodes.has(code)) return null
  const keyName = names[code]
  if (keyName) return { keyName }
  for (const [first, plain, shifted] of rows) {
    const char = (isShifted ? shifted : plain)[code - first]
    if (char) return { char }
  }
  return {}
}

export const modifiersOf = ({ metaKey, ctrlKey, altKey, shiftKey }: HeldModifiers): Modifier[] => [
  ...(metaKey ? (['Meta'] as const) : []),
  ...(ctrlKey ? (['Control'] as const) : []),
  ...(altKey ? (['Alt'] as const) : []),
  ...(shiftKey ? (['Shift'] as const) : []),
]

/** Keys of a shortcut are called by what they type without Shift. */
export const isCommand = (modifiers: readonly Modifier[]): boolean =>
  modifiers.some((modifier) => modifier !== 'Shift')

const modifierNames: readonly (readonly [Modifier, RegExp])[] = [
  ['Meta', /^(?:left|right)?cmd$/],
  ['Control', /^(?:ctrl|leftcontrol|rightcontrol)$/],
  ['Alt', /^(?:left|right)?alt$/],
  ['Shift', /^(?:left|right)?shift$/],
]

const keyNamesByName = new Map(
  Object.values(names).map((name) => [name.toLowerCase().replace(/^arrow/, ''), name]),
)

/** What keys mean that Norvanta presses together, by the names that profiles use. */
export const meaningsOf = (
  keys: readonly string[],
): Pick<RecordedKey, 'char' | 'keyName' | 'modifiers'>[] => {
  const pressed = keys.map((key) => canonicalKey(key).replace(/^numpad_(?=\d|enter)/, ''))
  const modifiers = modifierNames.flatMap(([modifier, name]) =>
    pressed.some((key) => name.test(key)) ? [modifier] : [],
  )
  const isShifted = modifiers.includes('Shift') && !isCommand(modifiers)
  return pressed.flatMap((key) => {
    const keyName = keyNamesByName.get(key)
    const char = charOf(key === 'space' ? ' ' : key, isShifted)
    if (!keyName && !char) return []
    return { ...(keyName ? { keyName } : { char }), ...(modifiers.length > 0 && { modifiers }) }
  })
}

const charOf = (key: string, isShifted: boolean): string | undefined => {
  if (key.length !== 1) return undefined
  const row = rows.find(([, plain]) => plain.includes(key))
  return row?.[isShifted ? 2 : 1][row[1].indexOf(key)]
}
