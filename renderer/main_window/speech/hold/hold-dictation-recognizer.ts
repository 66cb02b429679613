import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import { type VoiceRecogniser, withoutUnknownWords } from '../engine/voice-model.ts'
import { useVoiceCommandsStore } from '../voice-commands-store.ts'

/** Writes down a held dictation within the window. It takes sound while the language is still being loaded. */
export class HoldDictationRecognizer {
  readonly #onText: (text: string) => void
  readonly #ready: Promise<void>
  #recogniser: VoiceRecogniser | null = null
  #queued: Float32Array<ArrayBuffer>[] = []
  /** Words that are heard after the last one was said. */
  #rest: string[] | null = null
  #isClosed = false

  /** Each utterance is told as soon as somebody pauses. */
  constructor(onText: (text: string) => void) {
    this.#onText = onText
    this.#ready = this.#open()
    // Whoever finishes hears of it.
    this.#ready.catch((error) => console.warn('[HoldToDictate]: no voice model', error))
  }

  /** Takes loudness from -32768 to 32767. The samples are gone afterwards. */
  accept(samples: Float32Array<ArrayBuffer>): void {
    if (this.#isClosed) return
    if (this.#recogniser) this.#recogniser.accept(samples, DEFAULT_SAMPLE_RATE)
    else this.#queued.push(samples)
  }

  /** Gives what wasn't told yet, however long that takes. */
  async finish(): Promise<string> {
    await this.#ready
    this.#rest = []
    try {
      await this.#recogniser?.finish()
      return this.#rest.join(' ')
    } finally {
      this.close()
    }
  }

  close(): void {
    this.#isClosed = true
    this.#queued = []
    this.#recogniser?.remove()
    this.#recogniser = null
  }

  async #open(): Promise<void> {
    const model = await useVoiceCommandsStore.getState().loadVoiceModel()
    if (this.#isClosed) return
    this.#recogniser = model.createRecogniser([], {
      onResult: (heard) => {
        const text = withoutUnknownWords(heard)
        if (!text) return
        if (this.#rest) this.#rest.push(text)
        else this.#onText(text)
      },
      onPartial: () => undefined,
    })
    for (const samples of this.#queued.splice(0)) this.accept(samples)
  }
}
