/** A character of a script that puts no spaces between words: Japanese and Chinese. */
export const UNSPACED_SCRIPT = /[\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff\uff66-\uff9f]/

/** The text with one space before it, so that it goes on where another ended. */
export const withLeadingSpace = (text: string): string => (text.trim() ? ` ${text.trimStart()}` : '')

/** An utterance as it is typed after others: one by itself can't know what stands before it. */
export const asNextUtterance = (text: string): string =>
  UNSPACED_SCRIPT.test(text.trimStart().slice(0, 1)) ? text.trimStart() : withLeadingSpace(text)

/** Puts utterances together as they belong in their script, with one space before them all. */
export const joinTranscriptSegments = (texts: readonly string[]): string => {
  let joined = ''
  for (const text of texts.map((each) => each.trim())) {
    if (!text) continue
    const isSpaced = ![joined.slice(-1), text.slice(0, 1)].some((character) =>
      UNSPACED_SCRIPT.test(character),
    )
    joined += joined && isSpaced ? ` ${text}` : text
  }
  return withLeadingSpace(joined)
}
