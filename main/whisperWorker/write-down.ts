import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import { isNetworkError } from '#shared/models'
import { removeDisfluencies, sanitizeTranscription } from '#shared/speech'
import type { WhisperContext } from './protocol.ts'
import { WhisperServerProvider } from './server/index.ts'

/** The server has ended, perhaps in the middle of its answer: a new one may do better. */
export const isWhisperLost = (error: unknown): boolean =>
  error instanceof Error &&
  (isNetworkError(error.message) || /ECONNRESET|socket hang up|^terminated$/.test(error.message))

/** Has Whisper write down speech, without "um" and words that it made up; empty when nobody spoke. */
export const writeDown = async (
  audio: Float32Array,
  { endpoint, language, prompt, vocabulary }: WhisperContext,
  signal?: AbortSignal,
): Promise<string> => {
  const { text } = await new WhisperServerProvider(endpoint).transcribe(audio, {
    language,
    vocabulary,
    ...(prompt !== undefined && { prompt }),
    ...(signal && { signal }),
  })
  const seconds = audio.length / DEFAULT_SAMPLE_RATE
  return removeDisfluencies(sanitizeTranscription(text, seconds, prompt, vocabulary), language)
}
