import { DownloadCancelledError } from '#main/downloads'
import { createLogger } from '#main/node'
import { type MainWindow, sendToRenderer } from '#main/shell/ipc'
import { messageOf } from '#shared/lib'
import { AUTO_DICTATION_MODEL } from '#shared/settings'
import {
  type DictationModelChoices,
  type DictationModelDownloadEvent,
  WHISPER_MODELS,
  type WhisperModelId,
} from '#shared/speech'
import {
  createModelProgressTracker,
  resolveChosenWhisperModelId,
  runnableWhisperModels,
  type SharedWhisperServer,
  type WhisperAssetManager,
} from '../whisper/index.ts'
import type { SpeechTranscriber } from './speech-transcriber.ts'

const logger = createLogger('[DictationModels]:')

interface ModelParts {
  readonly windows: { readonly mainWindow: MainWindow | null }
  readonly transcriber: SpeechTranscriber
  readonly server: Pick<SharedWhisperServer, 'resolveDictationModelTiers'>
  readonly assets: Pick<
    WhisperAssetManager,
    'cancelModelDownload' | 'cancelModelDownloads' | 'ensureModel' | 'isModelDownloaded'
  >
}

/** Which model writes down what people dictate: the usual one for this computer, or the one that they chose. */
export class DictationModels {
  readonly #parts: ModelParts

  constructor(parts: ModelParts) {
    this.#parts = parts
  }

  async getDictationModelChoices(): Promise<DictationModelChoices> {
    const { defaultId, maxId } = await this.#parts.server.resolveDictationModelTiers()
    const models = runnableWhisperModels(maxId).map((id) => ({
      id,
      sizeMb: WHISPER_MODELS[id].sizeMb,
      downloaded: this.#parts.assets.isModelDownloaded(id),
    }))
    return { defaultModelId: defaultId, models }
  }

  /** The person chose another one. Until it is here, the current one goes on. */
  setDictationModel(choice: string | null | undefined): void {
    const modelChoice = choice || AUTO_DICTATION_MODEL
    const { transcriber } = this.#parts
    if (modelChoice === transcriber.modelChoice) return
    transcriber.modelChoice = modelChoice
    void this.adoptModelChoice()
  }

  /** Fetches the chosen model, and has the server run it. */
  async adoptModelChoice(): Promise<void> {
    const { transcriber, server } = this.#parts
    const { modelChoice } = transcriber
    try {
      const { defaultId, maxId } = await server.resolveDictationModelTiers()
      const modelId = resolveChosenWhisperModelId(modelChoice, defaultId, maxId)
      if (modelChoice !== AUTO_DICTATION_MODEL && !(await this.#downloadChosenModel(modelId))) return
      if (transcriber.isStarting) await transcriber.ensureServer()
      const { activeModelId } = transcriber
      if (transcriber.modelChoice !== modelChoice || !activeModelId || activeModelId === modelId) return
      logger.info(`Dictation changes from ${activeModelId} to ${modelId}`)
      await transcriber.changeModel()
    } catch (error) {
      logger.warn('Dictation keeps its model:', error)
    }
  }

  cancelDownload(modelId: WhisperModelId): void {
    this.#parts.assets.cancelModelDownload(modelId)
  }

  /** The model that the person chose comes all the same: they see it in the settings. */
  cancelOtherDownloads(): void {
    const { modelChoice } = this.#parts.transcriber
    this.#parts.assets.cancelModelDownloads(
      modelChoice in WHISPER_MODELS ? (modelChoice as WhisperModelId) : null,
    )
  }

  async #downloadChosenModel(modelId: WhisperModelId): Promise<boolean> {
    const { assets, windows } = this.#parts
    if (assets.isModelDownloaded(modelId)) return true
    const tell = (event: Omit<DictationModelDownloadEvent, 'modelId'>) =>
      sendToRenderer(windows.mainWindow, 'whisper-model-download', { modelId, ...event })
    const track = createModelProgressTracker()
    try {
      await assets.ensureModel(modelId, (step) => {
        // It is told once everything has been looked at.
        if (step.status !== 'ready') tell(track(step))
      })
      logger.info(`The dictation model ${modelId} is here`)
      tell({ status: 'ready', progress: 100 })
      return true
    } catch (error) {
      if (error instanceof DownloadCancelledError) tell({ status: 'cancelled' })
      else tell({ status: 'error', message: messageOf(error) })
      return false
    }
  }
}
