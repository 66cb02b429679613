import { restAfterPhrase } from '#shared/commands'
import type { KnownPhrases } from './known-phrases.ts'
import { meantPhrase } from './meant-phrase.ts'

/**
 * For commands that write the words behind them, such as "type". Gives what a sentence means that begins with one:
 * itself, or another command, since "type what I say" types none of these words. Null when it is said to people, as
 * "write your sister a card" is, and undefined when it begins with none of them. `phrase` is the sentence in known
 * words.
 */
export const writtenPhrase = (
  text: string,
  phrase: string | null,
  writing: readonly string[],
  known: KnownPhrases,
  locale: string,
): string | null | undefined => {
  const isWritten = writing.some((command) => restAfterPhrase(phrase ?? text, command) !== null)
  if (phrase !== '' && !isWritten) return undefined
  return meantPhrase(text, known, locale, { isAlone: true }) ?? (isWritten ? (phrase ?? text) : null)
}
