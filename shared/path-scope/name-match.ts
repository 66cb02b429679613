import { editDistance } from '#shared/lib'

/** Words that say nothing of what a file is called. */
const stopWords = new Set(
  'a an and find for give it me my of open please read search show the this to with'.split(' '),
)

const spelledOut = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replaceAll('&', ' and ')
    .replaceAll('+', ' plus ')

const compactOf = (text: string): string => spelledOut(text).replace(/[^\p{L}\p{N}]/gu, '')
const wordsOf = (text: string): string[] => spelledOut(text).match(/[\p{L}\p{N}]+/gu) ?? []

/** From 0 to 1; 0 for whatever is less alike than it must be. */
const similarity = (one: string, other: string, atLeast: number): number => {
  const longest = Math.max(one.length, other.length)
  // Texts of very different lengths aren't worth the comparison, which takes long for long ones.
  if (1 - Math.abs(one.length - other.length) / longest < atLeast) return 0
  const value = 1 - editDistance(one, other) / longest
  return value >= atLeast ? value : 0
}

const isSpreadOver = (query: string, name: string): boolean => {
  let matched = 0
  for (const character of name) if (character === query[matched]) matched++
  return matched === query.length
}

/** The words that tell which file is meant; all of them when none does. */
const tellingWordsOf = (text: string): string[] => {
  const words = wordsOf(text)
  const telling = words.filter((word) => !stopWords.has(word))
  return telling.length > 0 ? telling : words
}

const wordValue = (query: string, word: string): number => {
  if (query === word) return 1
  if (query.startsWith(word) || word.startsWith(query)) return 0.85
  return word.includes(query) ? 0.7 : similarity(query, word, 0.75)
}

const scoreOfWords = (asked: readonly string[], words: readonly string[]): number => {
  if (asked.length < 2 || words.length === 0) return 0
  const values = asked.map((word) => Math.max(...words.map((other) => wordValue(word, other))))
  const matched = values.filter((value) => value > 0).length
  if (matched < 2) return 0
  const sum = values.reduce((total, value) => total + value, 0)
  return 350 + Math.round((200 * sum) / asked.length) + 20 * matched
}

/** Whatever is longer names no file, and comparing it could take minutes. */
const MAX_QUERY_LENGTH = 1000

const SAME_NAME = 1000

/** For many names, so that a query is read once. */
const scorerFor = (query: string): ((name: string) => number) => {
  if (query.length > MAX_QUERY_LENGTH) return () => 0
  const asked = compactOf(query)
  const askedWords = tellingWordsOf(query)
  return (name) => {
    const found = compactOf(name)
    if (!asked || !found) return 0
    if (asked === found) return SAME_NAME
    if (found.includes(asked)) return 700 + Math.round((100 * asked.length) / found.length)
    if (asked.includes(found)) return 600 + Math.round((100 * found.length) / asked.length)
    if (isSpreadOver(asked, found)) return 300 + Math.round((100 * asked.length) / found.length)
    const alike = similarity(asked, found, 0.6)
    return alike > 0 ? 200 + Math.round(200 * alike) : scoreOfWords(askedWords, wordsOf(name))
  }
}

/** How well the name of a file or folder fits what somebody asked for: 0 for not at all, 1000 for exactly. */
export const fuzzyNameScore = (query: string, name: string): number => scorerFor(query)(name)

const extension = /(?<=.)\.(?=\d*\p{L})[\p{L}\p{N}]{1,5}$/u
/** One of them says as much as several letters. */
const ideographs = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/gu
/** How many letters a name must have to be known by its beginning, by an abbreviation or by any part of it. */
const LEAST_LETTERS = { beginning: 4, abbreviation: 5, part: 6 } as const
/** A name has one wrong letter for so many. In shorter ones it makes another name: "Marie" is not "Maria". */
const LETTERS_PER_MISTAKE = 6

const isAbbreviation = (short: string, long: string): boolean =>
  short[0] === long[0] &&
  short.at(-1) === long.at(-1) &&
  2 * short.length >= long.length &&
  isSpreadOver(short, long)

const canMean = (asked: string, found: string): boolean => {
  if (asked === found) return true
  const letters = asked.replace(ideographs, 'xxx').length
  if (letters >= LEAST_LETTERS.beginning && found.startsWith(asked)) return true
  if (letters >= LEAST_LETTERS.part && found.includes(asked)) return true
  if (letters >= LEAST_LETTERS.abbreviation && isAbbreviation(asked, found)) return true
  const mistakes = Math.floor(Math.max(asked.length, found.length) / LETTERS_PER_MISTAKE)
  return (
    Math.abs(asked.length - found.length) <= mistakes &&
    editDistance(asked, found, { allowsSwaps: true }) <= mistakes
  )
}

const numbersIn = (text: string): string[] => text.match(/\d+/g) ?? []

/**
 * Whether a file may be taken for the one that was asked for. Each word has to be in its name, and each number as it
 * is: the report of another year is another report.
 */
const isLikeEnough = (query: string, name: string): boolean => {
  const asked = query.trim().replace(extension, '')
  const found = name.replace(extension, '')
  const numbers = numbersIn(found)
  // Of "*.txt" nothing is left that a name could be like.
  if (!compactOf(asked) || !numbersIn(asked).every((number) => numbers.includes(number))) return false
  const words = wordsOf(found)
  return (
    canMean(compactOf(asked), compactOf(found)) ||
    tellingWordsOf(asked).every((word) => words.some((other) => canMean(word, other)))
  )
}

/** The name that was most likely meant, if one is like enough, and those that come near, best first. */
export const pickBestNameMatch = (
  query: string,
  names: readonly string[],
  { minScore = 300, maxSuggestions = 5 } = {},
): { match: string | null; suggestions: string[] } => {
  const scoreOf = scorerFor(query)
  const ranked = names
    .map((name) => ({ name, score: scoreOf(name) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score)
  const best = ranked.find(
    ({ name, score }) => score >= minScore && (score === SAME_NAME || isLikeEnough(query, name)),
  )
  return {
    match: best?.name ?? null,
    suggestions: ranked.slice(0, maxSuggestions).map(({ name }) => name),
  }
}
