import { createLogger, reportProblem } from '#main/node'
import { type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import type { LocaleService } from '#main/shell/settings'
import { isWhisperLost, type WhisperContext, writeDown } from '#main/whisperWorker'
import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import { sharedPromise } from '#shared/lib'
import { getLanguageOnly, getWhisperInitialPrompt } from '#shared/localization'
import { AUTO_DICTATION_MODEL, type LocalAppSettings } from '#shared/settings'
import {
  type DictationLanguageCommand,
  type DictationLanguageResult,
  DictationLanguageState,
  isSpeech,
  parseDictationVocabulary,
  type WhisperModelId,
} from '#shared/speech'
import {
  createModelProgressTracker,
  type RunningWhisperServer,
  type SharedWhisperServer,
  type WhisperAssetProgress,
  type WhisperServerManager,
} from '../whisper/index.ts'

const logger = createLogger('[SpeechTranscriber]:')

/** A shorter sound is a click or a breath. */
const SHORTEST_SPEECH_SECONDS = 0.3
/** How the panel knows what is on its way: all that Whisper needs. */
export const WHISPER_FILES = 'whisper'

interface TranscriberParts {
  readonly windows: { readonly panelWindow: PanelWindow | null }
  readonly locales: Pick<LocaleService, 'getLocalePreferences'>
  readonly manager: Pick<WhisperServerManager, 'isRunning' | 'takeLastCrashInfo'>
  readonly server: Pick<SharedWhisperServer, 'ensureSharedWhisperServer'>
  /** As they stand at the start. */
  readonly settings: Pick<LocalAppSettings, 'dictationModel' | 'dictationVocabulary'>
}

/** Whisper's server with what it is told before it listens: the language, and words that are to be expected. */
export class SpeechTranscriber {
  readonly #parts: TranscriberParts
  readonly #language = new DictationLanguageState()
  #vocabulary: readonly string[]
  #running: RunningWhisperServer | null = null
  #isStarting = false
  readonly #startServer = sharedPromise(() => this.#start())
  /** Called when what the server is told has changed, or where it is. */
  onContextChange: (context: WhisperContext) => void = () => undefined
  /** The person's setting. */
  modelChoice: string

  constructor(parts: TranscriberParts) {
    this.#parts = parts
    this.#vocabulary = parseDictationVocabulary(parts.settings.dictationVocabulary)
    this.modelChoice = parts.settings.dictationModel || AUTO_DICTATION_MODEL
  }

  /** The server answers at once. */
  get isReady(): boolean {
    return this.activeModelId !== null
  }

  /** The server is on its way, perhaps with a model that was chosen before. */
  get isStarting(): boolean {
    return this.#isStarting
  }

  /** The model that the server runs; null without a server. */
  get activeModelId(): WhisperModelId | null {
    return this.#parts.manager.isRunning ? (this.#running?.modelId ?? null) : null
  }

  /** Whether what is said now is in the language that the panel's recogniser knows. */
  get isUsualLanguage(): boolean {
    return this.#currentLanguage === this.#voiceLocaleLanguage
  }

  /** Takes the person's setting. */
  setVocabulary(setting: string | null | undefined): void {
    const vocabulary = parseDictationVocabulary(setting)
    if (vocabulary.join('|') === this.#vocabulary.join('|')) return
    this.#vocabulary = vocabulary
    this.#repointWorker()
  }

  changeLanguage(command: DictationLanguageCommand): DictationLanguageResult {
    const result = this.#language.apply(command, this.#voiceLocaleLanguage)
    if (result.changed) {
      logger.info('The dictation language is now', result.language)
      this.#repointWorker()
    }
    return result
  }
  resetLanguage(): void {
    this.#language.reset()
  }

  /** Starts the server unless it runs; everybody who asks meanwhile waits for the same start. */
  async ensureServer(): Promise<WhisperContext> {
    if (!this.isReady) await this.#startServer()
    const context = this.#context
    if (!context) throw new Error('The speech server has ended')
    return context
  }

  /** After the server was lost: gives the next one. */
  async reconnect(reason: string): Promise<WhisperContext> {
    logger.warn('The speech server was lost:', reason)
    const crash = this.#parts.manager.takeLastCrashInfo()
    if (crash) {
      // What the server printed last may hold what was said.
      const { stderrTail: _, ...extra } = crash
      reportProblem({
        message: '[WhisperChannel] whisper-server exited unexpectedly',
        extra: { ...extra, platform: process.platform },
      })
    }
    this.#running = null
    return this.ensureServer()
  }

  /** The server takes the model that is chosen now. */
  async changeModel(): Promise<void> {
    this.#running = null
    await this.ensureServer()
    this.#repointWorker()
  }

  /** Somebody is about to speak. */
  prewarmServer(): void {
    this.ensureServer().catch((error: unknown) => logger.warn('The speech server isn’t ready:', error))
  }

  /** Has the server do something, and once more with the next one when it was lost over that. */
  async askServer<Answer>(ask: (context: WhisperContext) => Promise<Answer>): Promise<Answer> {
    const context = await this.ensureServer()
    try {
      return await ask(context)
    } catch (error) {
      if (!isWhisperLost(error) && this.#parts.manager.isRunning) throw error
      return ask(await this.reconnect(String(error)))
    }
  }

  /** The text of one stretch of sound; empty when nobody spoke. */
  async transcribeDictation(audio: Float32Array): Promise<string> {
    const seconds = audio.length / DEFAULT_SAMPLE_RATE
    if (seconds < SHORTEST_SPEECH_SECONDS) return ''
    const text = await this.askServer((context) => writeDown(audio, context))
    if (isSpeech(text)) return text.trim()
    logger.debug(`No speech in ${seconds.toFixed(1)}s of sound`)
    return ''
  }

  get #voiceLocaleLanguage(): string {
    return getLanguageOnly(this.#parts.locales.getLocalePreferences().defaultVoiceLocale)
  }
  get #currentLanguage(): string {
    return this.#language.resolve(this.#voiceLocaleLanguage)
  }

  get #context(): WhisperContext | null {
    if (!this.#running) return null
    const language = this.#currentLanguage
    const prompt = getWhisperInitialPrompt(this.#parts.locales.getLocalePreferences().defaultLocale, language)
    const { endpoint } = this.#running
    return { endpoint, language, vocabulary: this.#vocabulary, ...(prompt !== undefined && { prompt }) }
  }

  #repointWorker(): void {
    if (this.isReady && this.#context) this.onContextChange(this.#context)
  }

  async #start(): Promise<void> {
    this.#isStarting = true
    try {
      this.#running = await this.#parts.server.ensureSharedWhisperServer({
        languageCode: this.#currentLanguage,
        modelChoice: this.modelChoice,
        onProgress: this.#followDownload(),
      })
    } finally {
      this.#isStarting = false
    }
    const { modelId, backendInfo, threads } = this.#running
    const { flavorId, accelerator } = backendInfo
    logger.info(`${modelId} runs on ${flavorId ?? 'unknown'} (${accelerator}) with ${threads} threads`)
  }

  /** Shows download and unpacking in the panel as one bar. */
  #followDownload() {
    const track = createModelProgressTracker()
    return (step: WhisperAssetProgress) => {
      // A model that is here already is only said to be ready.
      if (step.status === 'ready') return
      const { progress } = track(step)
      sendToRenderer(this.#parts.windows.panelWindow, 'whisper-load-update', {
        status: 'progress',
        file: WHISPER_FILES,
        progress,
      })
    }
  }
}
