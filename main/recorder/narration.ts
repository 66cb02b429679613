import type { NarrationSegment, RecordedEvent } from '#shared/recorder'

/** From the moment when somebody begins to say a text to the one when it is typed. */
const DICTATION_MS = 15_000

/** Leaves out what was said around a dictated password: the microphone has heard that as well. */
export const withoutSpokenPasswords = (
  narration: readonly NarrationSegment[],
  events: readonly RecordedEvent[],
): readonly NarrationSegment[] => {
  const dictated = events.filter(({ type, ...event }) => type === 'text' && 'redacted' in event)
  return narration.filter(({ startEpochMs, endEpochMs }) =>
    dictated.every(({ epochMs }) => startEpochMs > epochMs || endEpochMs < epochMs - DICTATION_MS),
  )
}
