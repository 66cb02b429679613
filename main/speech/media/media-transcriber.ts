import type { SpeechTranscriber } from '#main/speech/transcription'
import { WhisperServerProvider } from '#main/whisperWorker'
import { unlessAborted } from '#shared/lib'
import {
  assignSpeakersFromChannels,
  cleanTranscriptSegments,
  type MediaTranscript,
  planTranscriptionChunks,
  resolveWhisperLanguage,
  type TimedSegment,
  WHISPER_LANGUAGES,
} from '#shared/transcripts'
import { transcriptionCancelled } from './media-decode-error.ts'
import type { MediaDecoder } from './media-decoder.ts'

/** So much text tells for certain in which language it is. */
const TELLING_CHARACTERS = 40

interface TranscriptionOptions {
  /** By code, tag or English name; left to Whisper when nobody knows it. */
  readonly language?: string
  readonly signal?: AbortSignal
  readonly onProgress?: (progress: { readonly currentChunk: number; readonly totalChunks: number }) => void
}

interface TranscriberParts {
  readonly decoder: Pick<MediaDecoder, 'decode'>
  readonly transcriber: Pick<SpeechTranscriber, 'askServer'>
}

/** Writes down what is said in a file, piece by piece. */
export class MediaTranscriber {
  readonly #parts: TranscriberParts

  constructor(parts: TranscriberParts) {
    this.#parts = parts
  }

  async transcribeMediaFile(
    filePath: string,
    { language: wanted, signal = new AbortController().signal, onProgress }: TranscriptionOptions = {},
  ): Promise<MediaTranscript> {
    const media = await this.#parts.decoder.decode(filePath, signal)
    const { samples, sampleRate, durationSeconds, channelEnvelopes, envelopeFrameSeconds } = media
    const options = { signal, ...(wanted && { language: wanted }), ...(onProgress && { onProgress }) }
    const { segments: said, language } = await this.transcribeSamples(samples, sampleRate, options)
    const name = WHISPER_LANGUAGES.get(language)
    const speakers = assignSpeakersFromChannels(said, channelEnvelopes, envelopeFrameSeconds)
    return {
      filePath,
      durationSeconds,
      ...(name && { language: name }),
      segments: said,
      ...(speakers && { ...speakers, speakerSource: 'stereo-channels' }),
    }
  }

  /** The same for sound that is here already. Tells the language by its code. */
  async transcribeSamples(
    samples: Float32Array,
    sampleRate: number,
    { language: wanted, signal = new AbortController().signal, onProgress }: TranscriptionOptions = {},
  ): Promise<{ readonly segments: readonly TimedSegment[]; readonly language: string }> {
    const chunks = await planTranscriptionChunks(samples, sampleRate)
    const totalChunks = chunks.length
    const segments: TimedSegment[] = []
    let language = resolveWhisperLanguage(wanted)

    for (const [currentChunk, { start, end }] of chunks.entries()) {
      if (signal.aborted) throw transcriptionCancelled()
      onProgress?.({ currentChunk, totalChunks })
      const heard = await this.#write(samples.subarray(start, end), language, signal)
      const from = start / sampleRate
      segments.push(
        ...heard.segments.map((segment) => ({
          ...segment,
          start: segment.start + from,
          end: segment.end + from,
        })),
      )
      if (language === 'auto' && heard.text.trim().length >= TELLING_CHARACTERS)
        language = resolveWhisperLanguage(heard.language)
    }
    onProgress?.({ currentChunk: totalChunks, totalChunks })
    return { segments: cleanTranscriptSegments(segments), language }
  }

  async #write(samples: Float32Array, language: string, signal: AbortSignal) {
    const writing = this.#parts.transcriber.askServer(({ endpoint }) =>
      new WhisperServerProvider(endpoint).transcribeWithSegments(samples, { language, signal }),
    )
    try {
      // The server may still be on its way, with a model that has to be downloaded.
      const heard = await unlessAborted(signal, writing)
      if (heard) return heard
    } catch (error) {
      if (!signal.aborted) throw error
    }
    throw transcriptionCancelled()
  }
}
