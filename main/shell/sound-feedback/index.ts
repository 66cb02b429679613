/** Decides which sound answers what happens, and has one of the windows play it. */
export { SoundFeedback } from './sound-feedback.ts'
