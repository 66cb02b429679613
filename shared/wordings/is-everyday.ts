import { languageOf } from './languages.ts'
import { wordsOf } from './read-sentence.ts'

/** Whether people say just this to each other, too, and no word tells that the computer is meant: "shut the window". */
export const isEveryday = (text: string, locale: string): boolean => {
  const words = wordsOf(text)
  return languageOf(locale).everyday.some(([everyday, clear]) => everyday.test(words) && !clear.test(words))
}
