import { languageOf } from './languages.ts'

/** The same phrase with "please", in each place where people put it. */
export const saidPolitely = (phrase: string, locale: string): string[] =>
  languageOf(locale).please.map((way) => way.replace('*', () => phrase))
