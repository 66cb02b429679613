import type { WorkflowActionRequest, WorkflowToolDecision } from '#shared/workflow'

/** An argument as people read and change it. */
export const displayValue = (value: unknown): string => {
  if (value === undefined || value === null) return ''
  if (typeof value !== 'object') return String(value)
  try {
    return JSON.stringify(value)
  } catch {
    return String(value)
  }
}

/**
 * They take no room, look like nothing, or have what follows read backwards: a text with them isn't what it looks
 * like. Some writing and some pictures need a few of them.
 */
const DECEIVING = /(?!\u200C|\u200D|\uFE0E|\uFE0F)[\p{Default_Ignorable_Code_Point}\u2800]/gu

/** The text with such signs written out. */
export const withoutDisguise = (text: string): string =>
  text.replace(DECEIVING, (sign) => {
    const code = (sign.codePointAt(0) ?? 0).toString(16).toUpperCase()
    return code.length > 4 ? `\\u{${code}}` : `\\u${code.padStart(4, '0')}`
  })

/** Four line ends and more, with nothing to see between them. Fewer are part of many a text. */
const EMPTY_LINES = /((?:[\n\v\f\u0085\u2028\u2029][^\S\n\v\f\u0085\u2028\u2029]*){4,})/
const LINE_END = /[\n\v\f\u0085\u2028\u2029]/

/** The parts of a text, with the number of lines in the place of many empty ones. */
export const withEmptyLinesCounted = (text: string): readonly (string | number)[] =>
  text
    .split(EMPTY_LINES)
    // Every second part is what the others are split by.
    .map((part, index) => (index % 2 === 0 ? part : part.split(LINE_END).length - 2))

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Makes a value of a written text, of the same kind as before where it can be. */
const valueLike = (before: unknown, text: string): unknown => {
  if (typeof before === 'number') return text.trim() && !Number.isNaN(Number(text)) ? Number(text) : text
  if (typeof before === 'boolean') return text === 'true' ? true : text === 'false' ? false : text
  return typeof before === 'object' && before !== null ? parse(text) : text
}

/** Texts that were written for the arguments of one call, by their names. */
export type ArgumentDrafts = Readonly<Record<string, string>>

/** Consent to a call as it is, or as it was changed. */
export const decide = (
  { name, args }: WorkflowActionRequest,
  drafts: ArgumentDrafts = {},
): WorkflowToolDecision => {
  const written = Object.entries(drafts).map(([key, text]) => [key, valueLike(args[key], text)] as const)
  const isEdited = written.some(([key, value]) => displayValue(value) !== displayValue(args[key]))
  return isEdited
    ? { type: 'edit', editedAction: { name, args: { ...args, ...Object.fromEntries(written) } } }
    : { type: 'approve' }
}
