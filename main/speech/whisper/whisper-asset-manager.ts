import { statSync } from 'node:fs'
import { join } from 'node:path'
import type { UtilityProcess } from 'electron'
import { BuildDownloads, Downloader, SharedDownloads } from '#main/downloads'
import { cleanupStaleStagingDirs, createLogger } from '#main/node'
import {
  WHISPER_FLAVORS,
  WHISPER_MODELS,
  WHISPER_SERVER_EXE,
  type WhisperFlavorId,
  type WhisperModelId,
  type WhisperSource,
  whisperDownloadUrl,
  whisperFlavorTag,
  whisperModelUrl,
} from '#shared/speech'
import { assetProgressOf } from './model-progress.ts'
import type { WhisperAssetProgress } from './records.ts'
import type { WhisperBuilds } from './whisper-builds.ts'

const logger = createLogger('[WhisperAssetManager]:')

interface ManagerParts {
  readonly builds: Pick<WhisperBuilds, 'downloadedWhisperRoot' | 'resolveFlavorLadder'>
  readonly source: WhisperSource
  /** Holds a folder for each model. */
  readonly modelCacheDir: string
  readonly forkWorker: () => UtilityProcess
  readonly platform?: NodeJS.Platform
}

const isFlavor = (name: string): name is WhisperFlavorId => Object.hasOwn(WHISPER_FLAVORS, name)

/** Fetches what the server needs and isn't shipped: its models, and builds for some graphics cards. */
export class WhisperAssetManager extends BuildDownloads<WhisperFlavorId> {
  readonly #source: WhisperSource
  readonly #modelCacheDir: string
  readonly #downloader: Downloader
  readonly #models = new SharedDownloads<WhisperAssetProgress, void>()
  #cleanup: Promise<unknown> = Promise.resolve()

  constructor({ builds, source, modelCacheDir, forkWorker, ...parts }: ManagerParts) {
    const downloader = new Downloader(forkWorker, logger)
    super({
      ...parts,
      builds,
      root: builds.downloadedWhisperRoot,
      program: WHISPER_SERVER_EXE,
      isFlavor,
      tagOf: (id) => whisperFlavorTag(id, source),
      archiveOf(id) {
        const url = whisperDownloadUrl(id, source)
        // A program that nothing vouches for isn't run.
        return url && source.cudaSha256 ? { url, sha256: source.cudaSha256 } : null
      },
      downloader,
      logger,
    })
    this.#source = source
    this.#modelCacheDir = modelCacheDir
    this.#downloader = downloader
  }

  modelFilePath(modelId: WhisperModelId): string {
    return join(this.#modelCacheDir, modelId, WHISPER_MODELS[modelId].validationFile)
  }

  /** A file that lost its content, as after a power cut, is no model, and is fetched anew. */
  isModelDownloaded(modelId: WhisperModelId): boolean {
    const file = statSync(this.modelFilePath(modelId), { throwIfNoEntry: false })
    return file?.isFile() === true && file.size > 0
  }

  /**
   * Has the model here and gives its file. Callers who come meanwhile share the download. It ends with a
   * `DownloadCancelledError` when somebody cancels it.
   */
  async ensureModel(
    modelId: WhisperModelId,
    onProgress?: (progress: WhisperAssetProgress) => void,
  ): Promise<string> {
    if (!this.isModelDownloaded(modelId))
      await this.#models.join(modelId, onProgress, (tell) => this.#downloadModel(modelId, tell))
    onProgress?.({ status: 'ready' })
    return this.modelFilePath(modelId)
  }

  /** Fetches a model that nobody waits for. */
  prefetchModel(modelId: WhisperModelId): void {
    this.ensureModel(modelId).catch((error: unknown) =>
      logger.warn(`The model ${modelId} could not be fetched in the background:`, error),
    )
  }

  cancelModelDownload(modelId: WhisperModelId): void {
    this.#downloader.cancel(modelId)
  }

  /** Cancels all but this one. */
  cancelModelDownloads(keep: WhisperModelId | null = null): void {
    for (const modelId of Object.keys(WHISPER_MODELS) as WhisperModelId[])
      if (modelId !== keep) this.cancelModelDownload(modelId)
  }

  /** Deletes what a former run of the application left unfinished, and builds that are out of date. */
  override async cleanupStale(): Promise<void> {
    this.#cleanup = cleanupStaleStagingDirs(this.#modelCacheDir)
    await this.#cleanup
    await super.cleanupStale()
  }

  terminateWorker(): Promise<void> {
    return this.#downloader.terminate()
  }

  async #downloadModel(
    modelId: WhisperModelId,
    tell: (progress: WhisperAssetProgress) => void,
  ): Promise<void> {
    await this.#cleanup
    await this.#downloader.download(
      {
        type: 'download-archive',
        requestId: modelId,
        url: whisperModelUrl(modelId, this.#source),
        folder: this.#modelCacheDir,
        contentPath: `${modelId}/${WHISPER_MODELS[modelId].validationFile}`,
      },
      (progress) => tell(assetProgressOf(progress)),
    )
    const path = this.modelFilePath(modelId)
    if (!this.isModelDownloaded(modelId)) throw new Error(`Downloaded ${modelId} but ${path} was not found`)
    logger.info(`"${modelId}" ready at ${path}`)
  }
}
