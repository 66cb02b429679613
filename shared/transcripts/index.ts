/** Recordings that become text: which ones can, where they are cut, and how what was said is written down. */
export { planTranscriptionChunks } from './chunks.ts'
export { cleanTranscriptSegments, type TimedSegment } from './clean-segments.ts'
export { formatDuration, formatTranscript, transcriptFormats } from './format.ts'
export { resolveWhisperLanguage, WHISPER_LANGUAGES } from './languages.ts'
export { mediaKind } from './media-kind.ts'
export type { MediaTranscript } from './records.ts'
export { assignSpeakersFromChannels } from './speakers.ts'
