import { type Language, languageOf } from './languages.ts'
import { readSentence } from './read-sentence.ts'

const endingOf = (words: string, { times, ideas }: Language) =>
  [...times]
    .filter(([phrase]) => words === phrase || words.endsWith(ideas.hasSpaces ? ` ${phrase}` : phrase))
    .sort(([one], [other]) => other.length - one.length)[0]

/** What is to be done, and how often: "scroll down twice". Once when nothing tells it. */
export const spokenTimes = (text: string, locale: string): { command: string; times: number } => {
  const sentence = readSentence(text)
  const ending = endingOf(sentence.words, languageOf(locale))
  if (!ending) return { command: text, times: 1 }
  const [phrase, times] = ending
  return { command: sentence.original(0, sentence.words.length - phrase.length), times }
}

/** "Two" may go on as "two times". */
export const mayTellTimes = (text: string, locale: string): boolean => {
  const { words } = readSentence(text)
  return [...languageOf(locale).times.keys()].some((phrase) => phrase.startsWith(words))
}
