/** Part of what was said; both times in seconds from the beginning of the file. */
export interface TranscriptSegment {
  readonly start: number
  readonly end: number
  readonly text: string
  /** From 1, when speakers could be told apart. */
  readonly speaker?: number
}

/** What is said in an audio or video file. */
export interface MediaTranscript {
  readonly filePath: string
  readonly durationSeconds: number
  /** By its English name, in lower case; missing when nobody knows. */
  readonly language?: string
  readonly segments: readonly TranscriptSegment[]
  /** Each speaker had a channel of their own. */
  readonly speakerSource?: 'stereo-channels'
  readonly speakerCount?: number
}
