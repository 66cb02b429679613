import type { SoundFeedbackPreferences } from '#shared/settings'
import type { SoundCueEvent, VoiceStateReport } from '#shared/sounds'

interface SoundMessagesToMain {
  'sound-player-ready': () => void
  'sound-player-stopped': () => void
  /** These three count only when they come from the panel. */
  'sound-voice-state': (state: VoiceStateReport) => void
  /** Keys are held for dictation, and the microphone hears the person now. */
  'sound-hold-ready': () => void
  /** The panel has kept a text that couldn't be typed. When its page is lost before, the next one is told again. */
  'sound-text-captured': () => void
}

interface SoundMessagesToWindows {
  'sound-cue': (event: SoundCueEvent) => void
  'sound-preferences': (preferences: SoundFeedbackPreferences) => void
  'sound-stop': () => void
}

export interface SoundChannels {
  toMain: SoundMessagesToMain
  toWindows: SoundMessagesToWindows
}
