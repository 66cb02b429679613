import type { TranscriptSegment } from './records.ts'

/** One channel is so many times as loud as the other while its speaker talks. */
const CLEARLY_LOUDER = 2
/** So much of all that is said must come from one side or the other. */
const LEAST_CLEAR_SHARE = 0.8
/** Each speaker has said at least so much of it; less is a noise. */
const LEAST_SPEAKER_SHARE = 0.02

/**
 * Tells two speakers apart who were recorded on a channel each, as in calls. Nothing when both channels hold the
 * same, or only one of them holds speech. The envelopes are the loudness of each channel, frame by frame.
 */
export const assignSpeakersFromChannels = (
  segments: readonly TranscriptSegment[],
  envelopes: readonly [Float32Array, Float32Array] | undefined,
  frameSeconds: number | undefined,
): { readonly segments: readonly TranscriptSegment[]; readonly speakerCount: number } | null => {
  if (!envelopes || !frameSeconds) return null
  const loudness = (envelope: Float32Array, { start, end }: TranscriptSegment): number => {
    const from = Math.floor(start / frameSeconds)
    const frames = envelope.subarray(from, Math.max(from + 1, Math.ceil(end / frameSeconds)))
    return Math.sqrt(frames.reduce((sum, frame) => sum + frame * frame, 0) / Math.max(1, frames.length))
  }
  const total = segments.reduce((sum, { start, end }) => sum + end - start, 0)
  const clear = [0, 0]
  const assigned = segments.map((segment) => {
    const [first, second] = envelopes.map((envelope) => loudness(envelope, segment)) as [number, number]
    const side = second > first ? 1 : 0
    if (Math.max(first, second) > CLEARLY_LOUDER * Math.min(first, second))
      clear[side] = (clear[side] ?? 0) + segment.end - segment.start
    return { ...segment, speaker: side + 1 }
  })
  const [first = 0, second = 0] = clear
  const isApart = first + second >= LEAST_CLEAR_SHARE * total
  return isApart && Math.min(first, second) > LEAST_SPEAKER_SHARE * total
    ? { segments: assigned, speakerCount: 2 }
    : null
}
