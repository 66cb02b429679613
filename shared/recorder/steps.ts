import { firstCharacters, inOneLine } from '#shared/lib'
import type { RecordedElement, RecordedKey, RecordedStep } from './records.ts'

const TITLE_TEXT_LENGTH = 60

type Arguments = Readonly<Record<string, string | number | undefined>>

/** A step with those of its arguments that say something. */
export const stepOf = (
  toolName: RecordedStep['toolName'],
  title: string,
  timestamp: number,
  toolArgs: Arguments,
): RecordedStep => ({
  title,
  toolName,
  toolArgs: Object.fromEntries(
    Object.entries(toolArgs).filter(
      (entry): entry is [string, string | number] => entry[1] !== undefined && `${entry[1]}`.trim() !== '',
    ),
  ),
  timestamp,
})

/** How a control is spoken of: `"Save" button`. Empty when nothing is known of it. */
export const describe = ({ name, controlType }: RecordedElement = {}): string =>
  [name && `"${name}"`, controlType?.toLowerCase()].filter(Boolean).join(' ')

/** The name at the beginning of a control's description, as in `"Save" button`. */
export const nameIn = (description: string): string => /^"(.*)"/s.exec(description)?.[1]?.trim() ?? ''

/** A text in one line that is short enough for a title. */
export const shortened = (text: string): string => {
  const line = inOneLine(text)
  return line.length <= TITLE_TEXT_LENGTH ? line : `${firstCharacters(line, TITLE_TEXT_LENGTH - 1)}…`
}

export const quoted = (text: string): string => `"${shortened(text)}"`

export const isSameElement = (one?: RecordedElement, other?: RecordedElement): boolean => {
  if (!one || !other) return one === other
  if (one.runtimeId && other.runtimeId) return one.runtimeId === other.runtimeId
  return one.name === other.name && one.controlType === other.controlType && one.appName === other.appName
}

/** What a person would call the modifiers on this system. */
const modifierLabels = (isMac: boolean): Readonly<Record<string, string>> => ({
  Meta: isMac ? 'Cmd' : 'Win',
  Control: 'Ctrl',
  Alt: isMac ? 'Option' : 'Alt',
})

/** The keys of a shortcut as they are written: "Ctrl+Shift+S". */
export const shortcutLabel = (
  { char, keyName = '', modifiers = [] }: Pick<RecordedKey, 'char' | 'keyName' | 'modifiers'>,
  platform: string,
): string => {
  const labels = modifierLabels(platform === 'darwin')
  const key = char?.toUpperCase() ?? keyName.replace(/^Arrow/, '')
  return [...modifiers.map((modifier) => labels[modifier] ?? modifier), key === ' ' ? 'Space' : key].join('+')
}
