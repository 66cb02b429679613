/** Speech as recognisers take it: one channel of numbers from -1 to 1, at one sample rate. */
export { joinAudio } from './join-audio.ts'
export { resampleAudio } from './resample-audio.ts'

/** In Hz, of all speech. */
export const DEFAULT_SAMPLE_RATE = 16_000
