/** Dictation while keys are held. */
export { HoldToDictate } from './hold-to-dictate.ts'
