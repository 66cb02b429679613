import { firstCharacters, inOneLine } from '#shared/lib'
import type { TaughtStep } from './taught-session.ts'

/** What a step says under this name, in one line; empty when it says nothing. */
export const readArg = ({ toolArgs }: TaughtStep, name: string): string => {
  const value = toolArgs?.[name]
  if (typeof value === 'number') return String(value)
  return typeof value === 'string' ? inOneLine(value) : ''
}

/** A text of at most so many characters; the last one tells that there was more. */
export const cutTo = (text: string, count: number): string =>
  text.length <= count ? text : `${firstCharacters(text, count - 1)}…`
