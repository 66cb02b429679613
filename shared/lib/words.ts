const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' })

/** Words in any script, those without spaces too. */
export const wordsIn = (text: string): string[] =>
  [...segmenter.segment(text)].flatMap(({ segment, isWordLike }) => (isWordLike ? segment : []))

export const countWords = (text: string): number => wordsIn(text).length
