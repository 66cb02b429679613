import { lineBreakPhrase, type OutputDeviceService, type TypeAtOnce } from '#main/control/output'
import { createLogger } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { isSpeech } from '#shared/speech'

const logger = createLogger('[DICTATION]:')

export interface DictatedText {
  readonly text: string
  /** Pasted whole: an editor for code would add to each line that is typed. */
  readonly paste?: boolean
}

/** What becomes of a live dictation before it is typed. */
export type OutputTransform = (text: string) => Promise<DictatedText>

type Output = Pick<OutputDeviceService, 'typeIfFocused' | 'typeDictation' | 'abortTyping' | 'typingSignal'>

/**
 * Types dictated texts in the order in which they were said, also when the first takes longer to get ready. What
 * finds no place is kept in the panel.
 */
export class DictationTyping {
  readonly #outputs: Output
  readonly #voiceLocale: () => string
  readonly #outputChain = initializeQueue()
  #outputTransform: OutputTransform | null = null
  #isTypingDictation = false
  /** Replaced by each interruption. */
  #interruption = new AbortController()

  constructor(outputs: Output, voiceLocale: () => string) {
    this.#outputs = outputs
    this.#voiceLocale = voiceLocale
  }

  /** Null types live dictation as it was said. */
  setOutputTransform(transform: OutputTransform | null): void {
    this.#outputTransform = transform
  }

  /**
   * Types live dictation, but no phrase that steers it. "New line", said alone, begins one. Settles when this text's
   * turn is over. Whoever returns true when the text is ready has taken it, and it isn't typed.
   */
  typeDictation(text: string, takeInstead?: (text: string) => boolean): Promise<void> {
    const lineBreak = lineBreakPhrase(text, this.#voiceLocale())
    return this.#takeTurn(
      async () => (lineBreak ? { text: lineBreak } : this.#transform(text)),
      (dictated, typeHere) => this.#outputs.typeDictation(dictated, lineBreak !== null, typeHere),
      takeInstead,
    )
  }

  /** Types a text that was dictated while keys were held: it is ready, and no phrase in it steers anything. */
  typeHeldDictation(dictated: DictatedText): Promise<void> {
    const lineBreak = lineBreakPhrase(dictated.text, this.#voiceLocale())
    return this.#takeTurn(
      async () => (lineBreak ? { text: lineBreak } : dictated),
      (text, typeHere) => typeHere(text, lineBreak !== null, 'dictated'),
    )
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
    prepare: () => Promise<DictatedText>,
    type: (text: string, typeHere: TypeAtOnce) => Promise<boolean>,
    takeInstead: (text: string) => boolean = () => false,
  ): Promise<void> {
    const signals = [this.#interruption.signal, this.#outputs.typingSignal]
    const isCancelled = () => signals.some(({ aborted }) => aborted)
    return this.#outputChain.run(async () => {
      if (isCancelled()) return
      const { text, paste = false } = await prepare()
      if (!text.trim() || isCancelled() || takeInstead(text)) return
      await this.#outputs
        .typeIfFocused(
          text,
          (typeHere) =>
            this.#noteTyping(() => (paste ? typeHere(text, false, 'whole') : type(text, typeHere))),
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
