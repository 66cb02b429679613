/** What is said in audio and video files becomes text, with its times. */
export { MediaDecoder } from './media-decoder.ts'
export { MediaTranscriber } from './media-transcriber.ts'
