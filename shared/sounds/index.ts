/** The short sounds that tell what just happened, for people who aren't looking at the screen. */
export {
  type SoundCue,
  type SoundCueEvent,
  soundCueCategories,
  soundPriority,
} from './cues.ts'
export type { VoiceStateReport } from './voice-state-report.ts'
