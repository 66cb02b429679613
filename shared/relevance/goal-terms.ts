import { editDistance } from '#shared/lib'
import { stopWords } from './stop-words.ts'

/** Words of a goal, by which something is found that fits it. */
export interface GoalTerms {
  /** In their order. */
  readonly tokens: readonly string[]
  readonly set: ReadonlySet<string>
}

const unspaced = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u
/** Whether a word is Chinese or Japanese, where a few signs say much. */
export const isUnspaced = (word: string): boolean => unspaced.test(word)
const segmenter = new Intl.Segmenter('ja', { granularity: 'word' })

/** The words of a text, in lower case. */
export const tokenize = (text = ''): readonly string[] =>
  (text.toLowerCase().match(/[\p{L}\p{Nd}]+/gu) ?? []).flatMap((word) =>
    isUnspaced(word) ? Array.from(segmenter.segment(word), ({ segment }) => segment) : [word],
  )

export const goalTerms = (goal: string): GoalTerms => {
  const tokens = tokenize(goal).filter((word) => !stopWords.has(word))
  return { tokens, set: new Set(tokens) }
}

/** Two forms of a word, or a word and what is made with it: "email" and "emails", "Bericht" and "Wochenbericht". */
const areRelated = (one: string, other: string): boolean => {
  const [short, long] = one.length < other.length ? [one, other] : [other, one]
  if (short.length < 4) return false
  return (
    long.startsWith(short) ||
    long.endsWith(short) ||
    editDistance(short, long, { allowsSwaps: true }) <= long.length / 5
  )
}

/** How well one word fits a goal: 2 when it stands there, 1 when a related one does, else 0. */
export const termScore = (term: string, { tokens, set }: GoalTerms): number => {
  const word = term.toLowerCase()
  if (word.length < (isUnspaced(word) ? 2 : 3)) return 0
  if (set.has(word)) return 2
  return tokens.some((token) => areRelated(word, token)) ? 1 : 0
}

/** How well a name of several words fits a goal, such as that of a tool. */
export const nameScore = (name: string, goal: GoalTerms): number =>
  tokenize(name).reduce((sum, word) => sum + termScore(word, goal), 0)

/** The words of a description that tell what it is about, each once. */
export const significantWords = (text: string, limit = 40): readonly string[] => {
  const words = tokenize(text).filter(
    (word) => word.length >= (isUnspaced(word) ? 2 : 4) && !stopWords.has(word),
  )
  return [...new Set(words)].slice(0, limit)
}
