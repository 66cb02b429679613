/**
 * What is said in audio and video files becomes text, with its times.
 *
 * For others:
 * - `MediaTranscriber`: the words of a recording; `#shared/transcripts` lays them out
 */

export { MediaDecoder } from './media-decoder.ts'
export { MediaTranscriber } from './media-transcriber.ts'
