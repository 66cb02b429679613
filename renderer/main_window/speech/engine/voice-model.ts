import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import { createUUID, inOneLine, withTimeout } from '#shared/lib'

/** The recogniser's answer for words that it doesn't know. */
export const UNKNOWN_WORD = '[unk]'

export const withoutUnknownWords = (text: string): string => inOneLine(text.replaceAll(UNKNOWN_WORD, ' '))

/** A message of the program that recognises speech. Without a recogniser it is about the model. */
interface EngineMessage {
  readonly event: 'load' | 'result' | 'partialresult' | 'error'
  readonly recognizerId?: string
  readonly result?: boolean | { readonly text?: string; readonly partial?: string }
  readonly error?: string
}

interface RecogniserEvents {
  /** An utterance has ended; the text may be empty. */
  onResult(text: string): void
  onPartial(text: string): void
  /** Nothing more is heard: the language has to be loaded anew. */
  onFailure?(): void
}

/** One ear on one microphone. */
export interface VoiceRecogniser {
  /** Takes loudness from -32768 to 32767. The samples are gone afterwards. */
  accept(data: Float32Array<ArrayBuffer>, sampleRate: number): void
  /** Ends the utterance. It settles when everything that was heard has been told, and fails when some was lost. */
  finish(): Promise<void>
  remove(): void
}

/** Models are large, and some people's connections slow. A broken one would never answer. */
const LOAD_LIMIT_MS = 5 * 60_000
/** Slow computers may still be busy with what was said before. */
const FINISH_LIMIT_MS = 60_000

/** A language that the recogniser knows, in a worker of its own. */
export class VoiceModel {
  readonly #worker = new Worker(new URL('/engines/voice.js', location.href))
  readonly #recognisers = new Map<string, RecogniserEvents>()
  readonly #turns = new Map<string, () => void>()
  #hasFailed = false
  #isRetired = false

  private constructor() {
    this.#worker.addEventListener('message', ({ data }: MessageEvent<EngineMessage | undefined>) => {
      // A new recogniser is confirmed without a word.
      if (data) this.#hear(data)
    })
    this.#worker.addEventListener('error', ({ message }) => this.#fail(message))
  }

  /** The program has run out of memory, or was ended: whatever it is asked from now on, it hears nothing. */
  get hasFailed(): boolean {
    return this.#hasFailed
  }

  static async load(url: string): Promise<VoiceModel> {
    const model = new VoiceModel()
    try {
      await withTimeout(model.#load(url), LOAD_LIMIT_MS)
      return model
    } catch (error) {
      model.terminate()
      throw error
    }
  }

  /** With phrases it hears nothing but them, and does so faster. */
  createRecogniser(phrases: readonly string[], events: RecogniserEvents): VoiceRecogniser {
    const recognizerId = createUUID()
    const post = (message: object, transfer: Transferable[] = []) =>
      this.#worker.postMessage({ ...message, recognizerId }, transfer)
    this.#recognisers.set(recognizerId, events)
    const grammar = phrases.length > 0 ? { grammar: JSON.stringify(phrases) } : {}
    post({ action: 'create', sampleRate: DEFAULT_SAMPLE_RATE, ...grammar })
    return {
      accept: (data, sampleRate) => post({ action: 'audioChunk', data, sampleRate }, [data.buffer]),
      finish: async () => {
        post({ action: 'retrieveFinalResult' })
        if (!this.#hasFailed) await withTimeout(this.#waitForTurn(), FINISH_LIMIT_MS)
        if (this.#hasFailed) throw new Error('The voice recogniser has failed')
      },
      remove: () => {
        // It still tells the rest of what it heard, which nobody waits for.
        this.#recognisers.delete(recognizerId)
        post({ action: 'remove' })
        if (this.#isRetired) this.retire()
      },
    }
  }

  /** Another language takes over. Whoever is still speaking to this one is heard out. */
  retire(): void {
    this.#isRetired = true
    if (this.#recognisers.size === 0 || this.#hasFailed) this.terminate()
  }

  terminate(): void {
    // Whoever still wants to be heard would wait for an answer that never comes.
    this.#hasFailed = true
    this.#worker.terminate()
  }

  /** The program does one thing after another, also when it only finds out that there is nothing to do. */
  #waitForTurn(): Promise<void> {
    const recognizerId = createUUID()
    return new Promise((resolve) => {
      this.#turns.set(recognizerId, resolve)
      this.#worker.postMessage({ action: 'retrieveFinalResult', recognizerId })
    })
  }

  #load(url: string): Promise<void> {
    return new Promise((resolve, reject) => {
      this.#worker.addEventListener('error', ({ message }) => reject(new Error(message)))
      this.#worker.addEventListener('message', ({ data }: MessageEvent<EngineMessage | undefined>) => {
        if (data?.event === 'load' && data.result === true) resolve()
        else if (data && !data.recognizerId && data.event !== 'result')
          reject(new Error(data.error ?? 'Not loaded'))
      })
      this.#worker.postMessage({ action: 'load', modelUrl: url })
    })
  }

  #hear({ event, recognizerId = '', result, error }: EngineMessage): void {
    this.#turns.get(recognizerId)?.()
    this.#turns.delete(recognizerId)
    const events = this.#recognisers.get(recognizerId)
    if (!events) return
    if (event === 'error') this.#fail(error)
    if (typeof result !== 'object') return
    if (event === 'result') events.onResult(result.text ?? '')
    if (event === 'partialresult') events.onPartial(result.partial ?? '')
  }

  #fail(error: string | undefined): void {
    if (this.#hasFailed) return
    this.#hasFailed = true
    console.error('The voice recogniser failed:', error)
    for (const settle of this.#turns.values()) settle()
    this.#turns.clear()
    for (const events of [...this.#recognisers.values()]) events.onFailure?.()
  }
}
