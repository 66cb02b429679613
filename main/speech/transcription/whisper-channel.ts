import type { UtilityProcess } from 'electron'
import { DownloadCancelledError } from '#main/downloads'
import { createLogger, reportProblem } from '#main/node'
import { type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import { OwnedWorker, type WorkerExit } from '#main/shell/workers'
import type { DictationTyping } from '#main/speech/typing'
import type { WhisperMessage, WhisperRequest } from '#main/whisperWorker'
import { type Clock, createUUID, messageOf, systemClock, wait } from '#shared/lib'
import type { WhisperStatus, WhisperTranscription, WhisperUtterance } from '#shared/speech'
import { type SpeechTranscriber, WHISPER_FILES } from './speech-transcriber.ts'

const logger = createLogger('[WhisperChannel]:')

const MAX_RESTART_ATTEMPTS = 3
const WORKER_READY_LIMIT_MS = 10_000
/** How long people wait for a lost server before they get what the recogniser heard. */
const WORKER_TIMEOUT_MS = 10_000
const LOOK_MS = 50

interface Spoken extends WhisperUtterance {
  readonly id: string
  readonly at: number
  /** It was lost with a worker once; perhaps it was what ended it. */
  readonly isRepeated?: true
}

interface ChannelParts {
  readonly windows: { readonly panelWindow: PanelWindow | null }
  readonly transcriber: Pick<
    SpeechTranscriber,
    'ensureServer' | 'reconnect' | 'resetLanguage' | 'isUsualLanguage' | 'onContextChange'
  >
  readonly typing: Pick<DictationTyping, 'typeDictation' | 'keepLate' | 'untilTyped' | 'interruptTyping'>
  /** Nobody waits for models any more, but for the one that the person chose. */
  readonly cancelDownloads: () => void
  readonly fork: () => UtilityProcess
  readonly clock?: Clock
}

/**
 * Writes down what people dictate to the panel without holding keys, and types it. Utterances go to the worker one
 * after another, so that their texts arrive in the order in which they were said. Each becomes a text, or the panel
 * hears that it didn't.
 */
export class WhisperChannel {
  readonly #parts: ChannelParts
  readonly #clock: Clock
  readonly #worker: OwnedWorker<WhisperRequest, WhisperMessage>
  #status: WhisperStatus = 'terminated'
  /** Somebody listens. What they said before they stopped is still written down. */
  #isWanted = false
  #current: Spoken | null = null
  #waiting: Spoken[] = []
  #cancelPatience: () => void = () => undefined
  /** From its start until it is to end. */
  #hasWorker = false
  /** Replaced by each start and end, so that what was given up by then changes nothing. */
  #loading = {}

  constructor(parts: ChannelParts) {
    this.#parts = parts
    this.#clock = parts.clock ?? systemClock
    this.#worker = new OwnedWorker<WhisperRequest, WhisperMessage>({
      fork: parts.fork,
      isReady: (message) => message.type === 'load-update' && message.update.status === 'ready',
      readyTimeoutMs: WORKER_READY_LIMIT_MS,
      restartAttempts: MAX_RESTART_ATTEMPTS,
      clock: this.#clock,
      onStart: () => {
        this.#hasWorker = true
      },
      onStartFailure: (error) => this.#fail(error),
      onMessage: (message) => this.#receive(message),
      onExit: (exit) => this.#handleExit(exit),
    })
    parts.transcriber.onContextChange = (context) =>
      this.#worker.postMessage({ type: 'change-context', ...context })
  }

  get status(): WhisperStatus {
    return this.#status
  }

  /** Gets everything ready; a model that is missing is downloaded. */
  async ensureInitialized(): Promise<void> {
    this.#isWanted = true
    if (this.#status === 'ready') {
      // It still writes what was said before, perhaps in a language that ended with it.
      void this.#renewContext()
      return this.#tellReady()
    }
    if (this.#status === 'initializing') return
    this.#status = 'initializing'
    sendToRenderer(this.#parts.windows.panelWindow, 'whisper-load-update', {
      status: 'download',
      file: WHISPER_FILES,
    })
    const loading = {}
    this.#loading = loading
    const { transcriber } = this.#parts
    try {
      await transcriber.ensureServer().catch((error: unknown) => {
        // Somebody had stopped listening, and began again at once.
        if (error instanceof DownloadCancelledError && this.#loading === loading)
          return transcriber.ensureServer()
        throw error
      })
      if (this.#loading === loading) void this.#worker.start()
    } catch (error) {
      if (this.#loading === loading) this.#fail(error)
    }
  }

  transcribe(utterance: WhisperUtterance): void {
    const spoken = { ...utterance, id: createUUID(), at: this.#clock.now() }
    if (this.#status === 'terminated' || this.#status === 'error') this.#giveUp(spoken, 'Not ready')
    else {
      this.#waiting.push(spoken)
      this.#next()
    }
  }

  /** Settles once everything that was said is typed, or nobody writes it down any more. */
  async untilTyped(): Promise<void> {
    while (this.#current || this.#waiting.length > 0) await wait(this.#clock, LOOK_MS)
    await this.#parts.typing.untilTyped()
  }

  listen(): void {
    this.#worker.postMessage({ type: 'listen' })
  }

  /** Interrupted, nothing that was said before is typed any more. */
  stopProcess(isInterrupted: boolean): void {
    if (isInterrupted) {
      this.#parts.typing.interruptTyping()
      // Or the panel would say for ever that it is being written down.
      if (this.#current) this.#tell({ status: 'complete', text: '' })
      this.#current = null
      this.#waiting = []
    }
    this.#worker.postMessage({ type: 'stop', isInterrupted })
    this.#next()
  }

  /** Nobody listens any more, but what was said by now still becomes text. */
  end(): void {
    this.#isWanted = false
    this.#parts.transcriber.resetLanguage()
    this.#next()
  }

  /** Ends at once, and drops what was said. The server stays for whoever else uses it. */
  async terminateProcess(): Promise<void> {
    this.#isWanted = false
    this.#current = null
    this.#waiting = []
    this.#status = 'terminated'
    this.#loading = {}
    this.#cancelPatience()
    this.#parts.cancelDownloads()
    await this.#endWorker()
  }

  async #endWorker(): Promise<void> {
    this.#hasWorker = false
    await this.#worker.terminate()
  }

  /** Gives the worker the utterance that was said first. */
  #next(): void {
    if (this.#current) return
    if (!this.#isWanted && this.#waiting.length === 0) {
      void this.terminateProcess()
      return
    }
    if (this.#status !== 'ready') return
    const spoken = this.#waiting.shift()
    if (!spoken) return
    this.#current = spoken
    const { id: utteranceId, audio, typeCommands, isDictationMode } = spoken
    this.#worker.postMessage({ type: 'listen' })
    this.#worker.postMessage({ type: 'transcribe', utteranceId, audio, typeCommands, isDictationMode })
  }

  #receive(message: WhisperMessage): void {
    switch (message.type) {
      case 'ready':
        void this.#initializeWorker()
        return
      case 'load-update':
        sendToRenderer(this.#parts.windows.panelWindow, 'whisper-load-update', message.update)
        if (message.update.status === 'ready') this.#begin()
        return
      case 'started':
        if (message.utteranceId === this.#current?.id) this.#tell({ status: 'start' })
        return
      case 'final':
        if (message.utteranceId === this.#current?.id) this.#deliver(this.#current, message.text)
        return
      case 'server-unavailable':
        void this.#recoverServer(message.message)
        return
      case 'error':
        if (this.#current && message.utteranceId === this.#current.id) {
          this.#giveUp(this.#current, message.message)
          this.#current = null
          this.#next()
        }
    }
  }

  async #initializeWorker(): Promise<void> {
    const loading = this.#loading
    try {
      const context = await this.#parts.transcriber.ensureServer()
      if (this.#loading === loading) this.#worker.postMessage({ type: 'initialize', ...context })
    } catch (error) {
      if (this.#loading === loading) this.#fail(error)
    }
  }

  #begin(): void {
    this.#cancelPatience()
    this.#status = 'ready'
    this.#next()
  }

  async #renewContext(): Promise<void> {
    try {
      const context = await this.#parts.transcriber.ensureServer()
      this.#worker.postMessage({ type: 'change-context', ...context })
    } catch (error) {
      logger.warn('The speech server isn’t there:', error)
    }
  }

  /** The worker sends the utterance again that the server took with it. */
  async #recoverServer(reason: string): Promise<void> {
    this.#losePatience()
    const loading = this.#loading
    try {
      const context = await this.#parts.transcriber.reconnect(reason)
      if (this.#loading !== loading) return
      this.#worker.postMessage({ type: 'change-context', ...context })
      if (this.#status !== 'initializing') return
      this.#tellReady()
      this.#begin()
    } catch (error) {
      if (this.#loading === loading) this.#fail(error)
    }
  }

  #deliver({ typeOutput, isCaptureOnly, deviceId, at }: Spoken, text: string): void {
    this.#current = null
    this.#tell({ status: 'complete', text, isCaptureOnly, deviceId })
    if (typeOutput && text) void this.#parts.typing.typeDictation(text, at)
    this.#next()
  }

  /** The panel makes do with what its recogniser heard, unless that was listening for another language. */
  #giveUp({ typeOutput, at, heard, deviceId }: Spoken, message: string): void {
    const isUsable = this.#parts.transcriber.isUsualLanguage && heard !== ''
    if (isUsable && typeOutput && this.#parts.typing.keepLate(heard, at))
      this.#tell({ status: 'complete', text: heard, deviceId })
    else this.#tell({ status: 'error', message, heard: isUsable ? heard : '', deviceId })
  }

  #giveUpAll(message: string): void {
    const spoken = this.#current ? [this.#current, ...this.#waiting] : this.#waiting
    this.#current = null
    this.#waiting = []
    for (const each of spoken) this.#giveUp(each, message)
  }

  #handleExit({ code, isExpected, restart }: WorkerExit): void {
    if (!this.#hasWorker) return
    this.#hasWorker = false
    if (!isExpected)
      reportProblem({
        message: `[WhisperChannel] Worker exited unexpectedly with code ${code}`,
        extra: {
          exitCode: code ?? null,
          restartAttempts: this.#worker.restartAttempts,
          platform: process.platform,
        },
      })
    if (restart !== undefined) {
      // The next worker begins with what this one took with it.
      if (this.#current?.isRepeated) this.#giveUp(this.#current, 'The dictation process has ended')
      else if (this.#current) this.#waiting.unshift({ ...this.#current, isRepeated: true })
      this.#current = null
      this.#losePatience()
      return
    }
    if (!isExpected)
      reportProblem({
        message: '[WhisperChannel] Max restart attempts reached',
        extra: { platform: process.platform },
      })
    this.#fail(new Error(`The dictation process has ended (${code})`))
  }

  /** From now on everything works as without Whisper, until somebody listens anew. */
  #fail(error: unknown): void {
    const message = messageOf(error, 'Failed to load dictation')
    if (!(error instanceof DownloadCancelledError)) logger.error('Dictation isn’t ready:', message)
    this.#cancelPatience()
    void this.#endWorker()
    this.#status = 'error'
    this.#tellUnready(message)
  }

  /** Waits for another server or worker, but whoever has spoken doesn't wait for ever. */
  #losePatience(): void {
    this.#status = 'initializing'
    this.#cancelPatience()
    this.#cancelPatience = this.#clock.after(WORKER_TIMEOUT_MS, () => {
      this.#worker.postMessage({ type: 'stop', isInterrupted: true })
      this.#tellUnready('Not ready in time')
    })
  }

  #tellUnready(message: string): void {
    sendToRenderer(this.#parts.windows.panelWindow, 'whisper-load-update', { status: 'error' })
    this.#giveUpAll(message)
    this.#next()
  }

  #tellReady(): void {
    sendToRenderer(this.#parts.windows.panelWindow, 'whisper-load-update', { status: 'ready' })
  }

  #tell(transcription: WhisperTranscription): void {
    sendToRenderer(this.#parts.windows.panelWindow, 'whisper-transcription', transcription)
  }
}
