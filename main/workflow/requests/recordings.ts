import type { MediaTranscriber } from '#main/speech/media'
import { timeLimit } from '#shared/lib'
import type { MediaTranscript } from '#shared/transcripts'

export type Recordings = Pick<MediaTranscriber, 'transcribeMediaFile'>
type Options = NonNullable<Parameters<Recordings['transcribeMediaFile']>[1]> & {
  readonly signal: AbortSignal
}

/** The longest recordings last two hours, and a slow computer needs twice as long to write them down. */
const TRANSCRIPTION_LIMIT_MS = 4 * 3_600_000

export const transcribeInTime = async (
  recordings: Recordings,
  path: string,
  options: Options,
): Promise<MediaTranscript> => {
  const limit = timeLimit(TRANSCRIPTION_LIMIT_MS)
  try {
    const signal = AbortSignal.any([options.signal, limit])
    return await recordings.transcribeMediaFile(path, { ...options, signal })
  } catch (error) {
    throw limit.aborted && !options.signal.aborted ? new Error('Transcription timed out') : error
  }
}
