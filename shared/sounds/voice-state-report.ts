/** What the panel says about its voice control whenever it changes. */
export interface VoiceStateReport {
  /** Voice control runs. */
  readonly enabled: boolean
  /** It runs, listens and isn't paused. */
  readonly listening: boolean
  /** What is said is written down, not carried out. */
  readonly dictationMode: boolean
  /** It runs and is paused. */
  readonly paused: boolean
  /** The recogniser is between two states. */
  readonly transitioning: boolean
}
