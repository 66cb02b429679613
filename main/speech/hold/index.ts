/** Dictation while keys are held. */

/** @public Whoever writes down sound in the place of the panel. */
export type { HeldSpeechTranscriber } from './hold-to-dictate.ts'
export { HoldToDictate } from './hold-to-dictate.ts'
