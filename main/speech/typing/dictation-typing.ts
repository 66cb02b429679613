import {
  correctDictation,
  isSignSaidAlone,
  type OutputDeviceService,
  type TypeAtOnce,
} from '#main/control/output'
import { createLogger } from '#main/node'
import { type Clock, initializeQueue, systemClock } from '#shared/lib'
import { isSpeech } from '#shared/speech'

const logger = createLogger('[DICTATION]:')

export interface DictatedText {
  readonly text: string
  /** Pasted whole: an editor for code would add to each line that is typed. */
  readonly paste?: boolean
}

/** The change of a live dictation before it is typed. */
export type OutputTransform = (text: string) => Promise<DictatedText>

/** By then the person has gone on to something else, and looks for the text in the panel. */
const LATEST_TYPING_MS = 30_000

type Output = Pick<
  OutputDeviceService,
  'typeIfFocused' | 'typeDictation' | 'abortTyping' | 'typingSignal' | 'keepInPanel'
>

/**
 * Types dictated texts in the order in which they were said, also when the first takes longer to get ready. What
 * finds no place is kept in the panel.
 */
export class DictationTyping {
  readonly #outputs: Output
  readonly #voiceLocale: () => string
  readonly #clock: Clock
  readonly #outputChain = initializeQueue()
  #outputTransform: OutputTransform | null = null
  #isTypingDictation = false
  /** Replaced by each interruption. */
  #interruption = new AbortController()

  constructor(outputs: Output, voiceLocale: () => string, clock: Clock = systemClock) {
    this.#outputs = outputs
    this.#voiceLocale = voiceLocale
    this.#clock = clock
  }

  /** Null types live dictation as it was said. */
  setOutputTransform(transform: OutputTransform | null): void {
    this.#outputTransform = transform
  }

  /** Leaves a text to the panel when it is too late to type it; false when it isn't. */
  keepLate(text: string, saidAt: number): boolean {
    if (this.#clock.now() - saidAt < LATEST_TYPING_MS) return false
    this.#outputs.keepInPanel(text)
    return true
  }

  /**
   * Types live dictation, but no phrase that steers it. "New line" or "at sign", said alone, is written as that. Settles
   * when this text's turn is over.
   */
  typeDictation(text: string, saidAt: number): Promise<void> {
    return this.#takeTurn(
      text,
      () => this.#transform(text),
      (...dictated) => this.#outputs.typeDictation(...dictated),
      saidAt,
    )
  }

  /** Types a text that was dictated while keys were held: it is ready, and no phrase in it steers anything. */
  typeHeldDictation(dictated: DictatedText): Promise<void> {
    return this.#takeTurn(
      dictated.text,
      async () => dictated,
      (text, hasSigns, typeHere) => typeHere(text, hasSigns, 'dictated'),
    )
  }

  /** Settles once the texts are typed that were ready by now, or were to get ready here. */
  untilTyped(): Promise<void> {
    return this.#outputChain.run(async () => undefined)
  }

  /** Ends the dictated text that is being typed, and those that wait for their turn. */
  interruptTyping(): void {
    this.#interruption.abort()
    this.#interruption = new AbortController()
    if (this.#isTypingDictation) this.#outputs.abortTyping()
  }

  async #transform(text: string): Promise<DictatedText> {
    const transform = this.#outputTransform
    if (!transform || !isSpeech(text)) return { text: isSpeech(text) ? text : '' }
    try {
      return await transform(text)
    } catch (error) {
      logger.warn('A dictated text is typed as it was said:', error)
      return { text }
    }
  }

  #takeTurn(
    said: string,
    prepare: () => Promise<DictatedText>,
    type: (text: string, hasSigns: boolean, typeHere: TypeAtOnce) => Promise<boolean>,
    saidAt = Number.POSITIVE_INFINITY,
  ): Promise<void> {
    const isSign = isSignSaidAlone(said, this.#voiceLocale())
    const signals = [this.#interruption.signal, this.#outputs.typingSignal]
    const isCancelled = () => signals.some(({ aborted }) => aborted)
    return this.#outputChain.run(async () => {
      if (isCancelled() || this.keepLate(said, saidAt)) return
      const { text, paste = false } = isSign ? { text: said } : await prepare()
      // To get it ready may have taken long.
      if (!text.trim() || isCancelled() || this.keepLate(text, saidAt)) return
      await this.#outputs
        .typeIfFocused(
          isSign ? correctDictation(text, this.#voiceLocale()) : text,
          (typeHere) =>
            this.#noteTyping(() => (paste ? typeHere(text, false, 'whole') : type(text, isSign, typeHere))),
          isCancelled,
        )
        .catch((error: unknown) => logger.error('Typing dictation failed:', error))
    })
  }

  async #noteTyping(type: () => Promise<boolean>): Promise<boolean> {
    this.#isTypingDictation = true
    try {
      return await type()
    } finally {
      this.#isTypingDictation = false
    }
  }
}
