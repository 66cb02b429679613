import { editDistance } from '#shared/lib'
import { isUnspaced, stopWordsBesideEnglish, tokenize } from '#shared/relevance'

/** Words that questions have in common, whatever they are about. */
const stopWords = new Set([
  ...stopWordsBesideEnglish,
  ...'about also and any are can cant could didn does doesn doesnt doing don dont fix for from get have help here how into isn isnt its just like make need not over please really set should some tell than that the their them then there these they this those use used using very want way what when where which who why will with won wont work working works would you your'.split(
    ' ',
  ),
])

/** Whether a word says enough to be looked for. In languages without spaces two signs are one. */
export const isTerm = (word: string): boolean => word.length >= (isUnspaced(word) ? 2 : 3)

/** The words of a question that tell what it is about, each once. */
export const queryTokens = (text: string): readonly string[] => [
  ...new Set(tokenize(text).filter((word) => isTerm(word) && !stopWords.has(word))),
]

/** How alike two words are: 2 when they are the same, 1 for forms and slips of one word, else 0. */
export const termMatch = (one: string, other: string): 0 | 1 | 2 => {
  if (one === other) return 2
  const [short, long] = one.length <= other.length ? [one, other] : [other, one]
  if (short.length < 4) return 0
  if (short.length === 4) return long === `${short}s` ? 1 : 0
  if (long.startsWith(short.slice(0, Math.max(4, short.length - 1)))) return 1
  return long.length - short.length <= 1 && editDistance(short, long, { allowsSwaps: true }) === 1 ? 1 : 0
}
