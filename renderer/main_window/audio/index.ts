/** Recordings from files and addresses, made ready for a recogniser. */

export { processAudioSource } from './audio-source.ts'
export { isAudioVideoFile } from './audio-video-file.ts'
