import { escapeRegExp } from 'es-toolkit'

const leadingSpaceOf = (text: string): string => text.slice(0, text.length - text.trimStart().length)

/** Removes sentences of its own prompt that the recogniser gave back as if they had been said. */
export const stripEchoedPrompt = (text: string, prompt: string): string => {
  const marks = '[。，！？,.!?]'
  const sentences = prompt
    .split(new RegExp(marks))
    .map((sentence) => sentence.trim())
    .filter(Boolean)
  if (sentences.length === 0) return text
  const left = text.replace(new RegExp(`(?:${sentences.map(escapeRegExp).join('|')})${marks}?\\s*`, 'g'), '')
  if (left === text) return text
  return left.trim() ? leadingSpaceOf(text) + left.trimStart() : ''
}

const wordsOf = (text: string): string[] =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, ' ')
    .split(/\s+/)
    .filter(Boolean)

/** Whether the recogniser answered silence with the words that it was told to expect. */
const isEchoedVocabulary = (text: string, vocabulary: readonly string[]): boolean => {
  const words = new Set(wordsOf(text))
  if (words.size === 0) return false
  const terms = vocabulary.map(wordsOf).filter((term) => term.length > 0)
  const said = terms.filter((term) => term.every((word) => words.has(word)))
  const known = new Set(terms.flat())
  return said.length > 1 && [...words].every((word) => known.has(word))
}

/** So many times in a row nobody says the same. */
const LOOP_COPIES = 5
const LONGEST_LOOP_WORDS = 8

/** The word without its punctuation. */
const keyOf = (word: string): string => word.replace(/[^\w\s'-]/g, '')

/** Finds what is said over and over, as the words that stand in the text. */
const findLoop = (words: readonly string[], keys: readonly string[]): readonly string[] | null => {
  for (let length = 1; length <= LONGEST_LOOP_WORDS; length++) {
    const phrases = keys.slice(0, Math.max(0, keys.length - length + 1)).map((_, at) =>
      keys
        .slice(at, at + length)
        .join(' ')
        .toLowerCase(),
    )
    /** How often the phrase comes again, each time so many words on. */
    const countFrom = (at: number, distance: number) => {
      let count = 1
      while (phrases[at + count * distance] === phrases[at]) count++
      return count
    }
    for (let at = 0; at < phrases.length; at++) {
      const letters = phrases[at]?.replace(/\s/g, '').length ?? 0
      if (letters === 0) continue
      const run = countFrom(at, 1)
      if (letters > 2 && Math.max(run, countFrom(at, length)) >= LOOP_COPIES)
        return words.slice(at, at + length)
      at += run - 1
    }
  }
  return null
}

/** Leaves one copy of whatever follows itself, with the same punctuation each time. */
const collapse = (text: string, pattern: string): string =>
  text.replace(new RegExp(`(${pattern}[\\s,.!?;:]*)\\1{${LOOP_COPIES - 1},}`, 'gi'), '$1')

const withoutLoop = (text: string): string => {
  const spoken = text.trim()
  const words = spoken.split(/\s+/)
  const keys = words.map(keyOf)
  const counts = new Map<string, number>()
  for (const key of keys) if (key) counts.set(key, (counts.get(key) ?? 0) + 1)
  // Ordinary texts end here, so that nobody waits for the search.
  if (Math.max(0, ...counts.values()) < LOOP_COPIES) return text
  const loop = findLoop(words, keys)
  if (!loop) return text
  const collapsed = collapse(spoken, loop.map((word) => escapeRegExp(keyOf(word))).join('[\\s,.!?;:]*'))
  const result = (
    collapsed === spoken ? collapse(spoken, loop.map(escapeRegExp).join(' ')) : collapsed
  ).trim()
  // What is left of so short a text was never said.
  return result.length < 10 ? '' : leadingSpaceOf(text) + result
}

/** Removes what Whisper heard although nobody said it. The length of the sound, in seconds, changes nothing yet. */
export const sanitizeTranscription = (
  text: string,
  _seconds: number,
  prompt?: string,
  vocabulary?: readonly string[],
): string => {
  const answered = prompt ? stripEchoedPrompt(text, prompt) : text
  const spoken = answered.trim()
  if (!spoken || (vocabulary && isEchoedVocabulary(spoken, vocabulary))) return ''
  // A marker such as "[BLANK_AUDIO]", or the beginning of a change of speaker.
  if (/^\[.*\]$/.test(spoken) || /^>.*>$/.test(spoken)) return ''
  return withoutLoop(answered)
}
