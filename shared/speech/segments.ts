/** A character of a script that puts no spaces between words: Japanese and Chinese. */
export const UNSPACED_SCRIPT = /[\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff\uff66-\uff9f]/

/** Their signs, as in 「はい」。, and letters that are as wide as theirs. */
const WIDE_SIGN = /[\u3001-\u303f\uff01-\uff65]/

/** Whether a space belongs between two texts that follow each other. */
export const isSpacedFrom = (before: string, behind: string): boolean =>
  ![before.slice(-1), behind.slice(0, 1)].some(
    (character) => UNSPACED_SCRIPT.test(character) || WIDE_SIGN.test(character),
  )

/** The text with one space before it, so that it goes on where another ended. */
export const withLeadingSpace = (text: string): string => (text.trim() ? ` ${text.trimStart()}` : '')

/** An utterance as it is typed after others: one by itself can't know what stands before it. */
export const asNextUtterance = (text: string): string =>
  isSpacedFrom('', text.trimStart()) ? withLeadingSpace(text) : text.trimStart()

/** Puts utterances together as they belong in their script, with one space before them all. */
export const joinTranscriptSegments = (texts: readonly string[]): string => {
  let joined = ''
  for (const text of texts.map((each) => each.trim())) {
    if (!text) continue
    joined += joined && isSpacedFrom(joined, text) ? ` ${text}` : text
  }
  return withLeadingSpace(joined)
}
