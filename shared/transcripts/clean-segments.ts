import { isSpacedFrom, isSpeech, sanitizeTranscription } from '#shared/speech'
import type { TranscriptSegment } from './records.ts'

/** As Whisper tells it, with how sure it was. */
export interface TimedSegment extends TranscriptSegment {
  readonly noSpeechProb?: number
  readonly avgLogprob?: number
}

/** So often in a row somebody may really have said the same. */
const MOST_REPEATS = 2
const LONGEST_PAUSE_SECONDS = 1
const LONGEST_SEGMENT_SECONDS = 30
const SENTENCE_END = /[.!?…。！？]["'”’)\]]*$/

const isMadeUp = ({ noSpeechProb = 0, avgLogprob = 0 }: TimedSegment): boolean =>
  noSpeechProb > 0.6 && avgLogprob < -1

const wordsOf = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()

const goesOn = (last: TranscriptSegment, next: TranscriptSegment): boolean =>
  !SENTENCE_END.test(last.text) &&
  next.start - last.end <= LONGEST_PAUSE_SECONDS &&
  next.end - last.start <= LONGEST_SEGMENT_SECONDS

/** The spoken words, without those that Whisper only made up, in whole sentences as far as they go. */
export const cleanTranscriptSegments = (segments: readonly TimedSegment[]): TranscriptSegment[] => {
  const kept: TranscriptSegment[] = []
  let said = { words: '', times: 0 }
  for (const segment of segments) {
    if (isMadeUp(segment)) continue
    const { start, end } = segment
    const text = sanitizeTranscription(segment.text, end - start).trim()
    if (!isSpeech(text)) continue
    const words = wordsOf(text)
    said = { words, times: words === said.words ? said.times + 1 : 1 }
    if (said.times > MOST_REPEATS) continue
    const last = kept.at(-1)
    if (last && goesOn(last, segment)) {
      // What is said next tells alone: a Latin word stands apart also from Japanese.
      const space = isSpacedFrom('', text) ? ' ' : ''
      kept[kept.length - 1] = { ...last, end: Math.max(last.end, end), text: last.text + space + text }
    } else kept.push({ start, end, text })
  }
  return kept
}
