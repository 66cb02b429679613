import type { SoundFeedbackPreferences } from '#shared/settings'
import type { SoundCueEvent, VoiceStateReport } from '#shared/sounds'

interface SoundRequests {
  /** Whether the panel's voice control runs. */
  'sound-is-voice-on': () => boolean
}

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
  /** Voice control was turned on or off. */
  'sound-voice-changed': () => void
}

export interface SoundChannels {
  requests: SoundRequests
  toMain: SoundMessagesToMain
  toWindows: SoundMessagesToWindows
}
