/** The assistant's ear for what is said in the person's audio and video files. */
export { transcribeMedia } from './transcribe-media.ts'
