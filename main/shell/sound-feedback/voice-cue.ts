import type { SoundFeedbackCategory } from '#shared/settings'
import { type SoundCue, soundCueCategories, type VoiceStateReport } from '#shared/sounds'

export type CueWithCategory = readonly [cue: SoundCue, category: SoundFeedbackCategory]

const modeCue = ({ dictationMode }: VoiceStateReport): SoundCue =>
  dictationMode ? 'mode-dictation' : 'mode-command'

const hears = ({ listening, paused }: VoiceStateReport): boolean => listening && !paused

/** What a person should hear when voice control goes from one state to another. */
export const voiceCue = (previous: VoiceStateReport, next: VoiceStateReport): CueWithCategory | null => {
  if (next.paused && !previous.paused) return ['voice-paused', soundCueCategories['voice-paused']]
  if (hears(next)) {
    if (previous.paused) return [modeCue(next), 'voiceResumed']
    if (!hears(previous)) return [next.dictationMode ? 'mode-dictation' : 'voice-on', 'voiceOn']
    return next.dictationMode === previous.dictationMode ? null : [modeCue(next), 'voiceModes']
  }
  const wasOn = previous.listening || previous.paused
  return wasOn && !next.paused ? ['voice-off', soundCueCategories['voice-off']] : null
}
