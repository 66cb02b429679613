import { sendFromRenderer } from '#renderer/messaging'
import { HoldDictationRecognizer, SpeechPieces } from '#renderer/speech'

/** What makes a text of a held dictation: Whisper in the main process, or the recogniser of this window. */
export interface Writing {
  /** The samples are gone afterwards. */
  accept(samples: Float32Array<ArrayBuffer>): void
  /** What the main process hasn't got yet. */
  finish(): Promise<{ readonly text: string } | { readonly audio: Float32Array }>
  close(): void
}

export const writeWithWhisper = (sessionId: string): Writing => {
  const pieces = new SpeechPieces()
  return {
    accept(samples) {
      const audio = pieces.add(samples)
      if (audio) sendFromRenderer('hold-dictation-segment', sessionId, { audio, isFinal: false })
    },
    finish: async () => ({ audio: pieces.rest() }),
    close: () => undefined,
  }
}

export const writeHere = (sessionId: string): Writing => {
  const recogniser = new HoldDictationRecognizer((text) =>
    sendFromRenderer('hold-dictation-segment', sessionId, { text, isFinal: false }),
  )
  return {
    accept: (samples) => recogniser.accept(samples),
    finish: async () => ({ text: await recogniser.finish() }),
    close: () => recogniser.close(),
  }
}
