import { type Language, languageOf } from './languages.ts'
import { readSentence } from './read-sentence.ts'

const longestOf = ({ times }: Language, isThere: (phrase: string) => boolean) =>
  [...times].filter(([phrase]) => isThere(phrase)).sort(([one], [other]) => other.length - one.length)[0]

/**
 * What is to be done, and how often: "scroll down twice", or "zweimal nach unten scrollen". Once when nothing tells it.
 */
export const spokenTimes = (text: string, locale: string): { command: string; times: number } => {
  const { words, original } = readSentence(text)
  const language = languageOf(locale)
  const blank = language.ideas.hasSpaces ? ' ' : ''
  const ending = longestOf(language, (phrase) => words === phrase || words.endsWith(blank + phrase))
  if (ending) return { command: original(0, words.length - ending[0].length), times: ending[1] }
  const beginning = longestOf(language, (phrase) => words.startsWith(phrase + blank))
  return beginning
    ? { command: original(beginning[0].length, words.length), times: beginning[1] }
    : { command: text, times: 1 }
}

/** "Two" may go on as "two times". */
export const mayTellTimes = (text: string, locale: string): boolean => {
  const { words } = readSentence(text)
  return [...languageOf(locale).times.keys()].some((phrase) => phrase.startsWith(words))
}
