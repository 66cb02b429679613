const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' })

/** From so many words on, a dictation is worth the wait for its rewriting. It is about twelve seconds of speech. */
export const DICTATION_REWRITE_MIN_WORDS = 30

/** Words in any script, those without spaces too. */
export const wordsOf = (text: string): string[] =>
  [...segmenter.segment(text)].flatMap(({ segment, isWordLike }) => (isWordLike ? segment : []))

export const countWords = (text: string): number => wordsOf(text).length
