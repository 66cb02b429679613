import { createLogger } from '#main/node'
import { messageOf } from '#shared/lib'
import { asNextUtterance, isSpeech } from '#shared/speech'
import type { TranscriptionOrder, WhisperContext, WhisperMessage, WhisperRequest } from './protocol.ts'
import { withoutCommand } from './without-command.ts'
import { isWhisperLost, writeDown } from './write-down.ts'

const logger = createLogger('[WhisperWorker]:')

/** Has the server write down what people dictate, and tells the owner each text. */
export class WhisperWorkerService {
  readonly #post: (message: WhisperMessage) => void
  #context: WhisperContext | null = null
  #isListening = false
  /** Replaced when nobody wants the texts of what was said before. */
  #wanted = new AbortController()
  /** Called once another server may be there. */
  #contextListeners: (() => void)[] = []

  constructor(post: (message: WhisperMessage) => void) {
    this.#post = post
  }

  async receive(request: WhisperRequest): Promise<void> {
    switch (request.type) {
      case 'initialize':
        this.#changeContext(request)
        this.#post({ type: 'load-update', update: { status: 'ready' } })
        return
      case 'change-context':
        return this.#changeContext(request)
      case 'listen':
        this.#isListening = this.#context !== null
        return
      case 'transcribe':
        return this.#transcribe(request)
      case 'stop':
        this.#isListening = false
        if (!request.isInterrupted) return
        this.#wanted.abort()
        this.#wanted = new AbortController()
    }
  }

  #changeContext({ endpoint, language, prompt, vocabulary }: WhisperContext): void {
    this.#context = { endpoint, language, vocabulary, ...(prompt !== undefined && { prompt }) }
    for (const tell of this.#contextListeners.splice(0)) tell()
  }

  async #transcribe(order: TranscriptionOrder): Promise<void> {
    const { utteranceId } = order
    const { signal } = this.#wanted
    try {
      if (!this.#isListening) throw new Error('Nobody listens')
      this.#post({ type: 'started', utteranceId })
      const text = await this.#write(order, signal)
      if (!signal.aborted) this.#post({ type: 'final', utteranceId, text })
    } catch (error) {
      if (signal.aborted) return
      logger.error('An utterance couldn’t be written down:', messageOf(error))
      this.#post({ type: 'error', utteranceId, message: messageOf(error) })
    }
  }

  async #write(order: TranscriptionOrder, signal: AbortSignal): Promise<string> {
    const { audio, typeCommands, isDictationMode } = order
    const write = async () => {
      if (!this.#context) throw new Error('There is no server')
      return writeDown(audio, this.#context, signal)
    }
    const text = await write().catch(async (error: unknown) => {
      if (signal.aborted || !isWhisperLost(error)) throw error
      const changed = this.#nextContext(signal)
      this.#post({ type: 'server-unavailable', message: messageOf(error) })
      await changed
      // Only once: it may be this sound that ends the server.
      return write()
    })
    if (!isSpeech(text)) return ''
    return asNextUtterance(isDictationMode ? text : withoutCommand(text, typeCommands))
  }

  #nextContext(signal: AbortSignal): Promise<void> {
    return new Promise((resolve, reject) => {
      this.#contextListeners.push(resolve)
      signal.addEventListener('abort', () => reject(signal.reason), { once: true })
    })
  }
}
