import { wordsOf } from './read-sentence.ts'

export interface KnownPhrases {
  readonly whole: Iterable<string>
  /** More words follow these. */
  readonly beginnings: Iterable<string>
}

export const find = (
  phrases: Iterable<string>,
  isWanted: (phrase: string) => boolean,
): string | undefined => {
  for (const phrase of phrases) if (isWanted(phrase)) return phrase
  return undefined
}

/** The known phrase for the command that the pattern stands for, with what it is told; null without one. */
export const phraseFor = (
  pattern: RegExp,
  told: string | null,
  { whole, beginnings }: KnownPhrases,
): string | null => {
  if (told === null) return find(whole, (phrase) => pattern.test(wordsOf(phrase))) ?? null
  const beginning = find(
    beginnings,
    (phrase) =>
      pattern
        .exec(wordsOf(`${phrase} x`))
        ?.slice(1)
        .filter(Boolean)
        .join() === 'x',
  )
  return beginning === undefined ? null : `${beginning} ${told}`
}
