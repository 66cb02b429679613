import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { UtilityProcess } from 'electron'
import { DownloadCancelledError, DownloadError, Downloader } from '#main/downloads'
import type { LocalModelFiles } from '#main/model-runtime/context'
import { cleanupStaleStagingDirs, createLogger } from '#main/node'
import { getUrlFileName } from '#shared/files'
import {
  type DeviceCapabilities,
  type DownloadProgress,
  hasEnoughSpaceForDownload,
  KNOWN_MODEL_CACHE_SUBDIRS,
  MODEL_DOWNLOAD_SPACE_HEADROOM,
  type ModelDescriptor,
} from '#shared/models'
import { deriveModelCacheDir, descriptorFromApiModel, isZipUrl } from './descriptors.ts'
import { ModelChoice } from './model-choice.ts'
import { ModelFiles, resolveProjectorPath } from './model-files.ts'

const logger = createLogger('[ModelDownloadManager]:')
const quoted = JSON.stringify
const gigabytes = (mb: number) => (mb / 1024).toFixed(1)

const projectorRequestOf = (modelId: string) => `${modelId}::mmproj`

type OnProgress = (progress: DownloadProgress) => void

/** One model on its way to be ready, and everybody who waits for it. */
interface Ensure {
  readonly folder: Promise<string>
  readonly listeners: Set<OnProgress>
  isDownloading: boolean
  isCancelled: boolean
}

interface ManagerParts {
  /** Holds nothing but models and notes of how they perform: what is in no catalogue is deleted. */
  readonly cacheDir: string
  readonly forkWorker: () => UtilityProcess
  readonly detectDevice?: () => Promise<DeviceCapabilities>
}

/** Knows which models there are, and has their files here before one runs. */
export class ModelDownloadManager extends ModelChoice {
  readonly #files: ModelFiles
  readonly #downloader: Downloader
  readonly #ensures = new Map<string, Ensure>()
  #startupCleanup: Promise<unknown> = Promise.resolve()
  /** Waits for the catalogue. */
  #heldTask: (() => unknown) | null = null

  constructor({ cacheDir, forkWorker, detectDevice }: ManagerParts) {
    super(detectDevice)
    this.#files = new ModelFiles(cacheDir)
    this.#downloader = new Downloader(forkWorker, logger)
  }

  /** Deletes what a former run of the application left unfinished. */
  cleanUp(): void {
    const { cacheDir } = this.#files
    this.#startupCleanup = mkdir(cacheDir, { recursive: true })
      .then(() => cleanupStaleStagingDirs(cacheDir))
      .catch((error: unknown) => logger.error('Staging dir cleanup error on startup:', error))
  }

  /**
   * Has the model's files here and gives their folder. Callers who come meanwhile share the download. It ends
   * with a `DownloadCancelledError` when somebody cancels it, else with what went wrong.
   */
  async ensureModelByDescriptor(model: ModelDescriptor, onProgress?: OnProgress): Promise<string> {
    const { id } = model
    if (this.#ensures.has(id)) logger.info(`ensureModel id=${quoted(id)} joining in-flight download/ensure`)
    const ensure = this.#ensures.get(id) ?? this.#startEnsure(model)
    if (onProgress) ensure.listeners.add(onProgress)
    try {
      return await ensure.folder
    } finally {
      if (onProgress) ensure.listeners.delete(onProgress)
    }
  }

  isDescriptorDownloaded(model: ModelDescriptor): Promise<boolean> {
    return this.#files.isHere(model)
  }

  /** Null for what names no model. */
  findDescriptor(nameOrId: string): ModelDescriptor | null {
    try {
      return this.resolveDescriptor(nameOrId)
    } catch {
      return null
    }
  }

  /** By the catalogue's names. */
  async getDownloadedModelNames(): Promise<string[]> {
    const names: string[] = []
    for (const model of this.getGenAIModelReferenceModels() ?? [])
      if (await this.isDescriptorDownloaded(descriptorFromApiModel(model))) names.push(model.name)
    return names
  }

  async preferredOrDefaultModelFitsOnDisk(): Promise<boolean> {
    return (await this.#checkDiskSpaceFor(this.resolvePreferredOrDefault())).fits
  }

  cancelDownload(modelName: string): void {
    const model = this.findDescriptor(modelName)
    if (model) this.#cancel(model.id)
  }

  cancelAllDownloads(): void {
    for (const ensure of this.#ensures.values()) ensure.isCancelled = true
    this.#downloader.cancelAll()
  }

  /** Deletes a model, by its name or id; false when there is none of that name, or its files are in use. */
  async deleteModel(nameOrId: string): Promise<boolean> {
    const model = this.findDescriptor(nameOrId)
    if (!model) return false
    this.#cancel(model.id)
    // Until the worker lets go of its files they would come back.
    await this.#ensures.get(model.id)?.folder.catch(() => undefined)
    try {
      await this.#files.delete(model)
      return true
    } catch (error) {
      logger.error(`Failed to delete model ${model.id}:`, error)
      return false
    }
  }

  async deleteAllModels(): Promise<boolean> {
    this.cancelAllDownloads()
    await Promise.allSettled([...this.#ensures.values()].map(({ folder }) => folder))
    return this.#files.deleteAllBut(new Set())
  }

  /** Where a model's files are, or would be; null for one that nobody knows. */
  async filesOf(nameOrId: string): Promise<LocalModelFiles | null> {
    const model = this.findDescriptor(nameOrId)
    if (!model) return null
    return {
      modelPath: this.#files.fileOf(model),
      projectorPath: await resolveProjectorPath(this.#files.folderOf(model)),
    }
  }

  get cacheDir(): string {
    return this.#files.cacheDir
  }

  /** Ends all downloads. What has come so far stays for the next time. */
  terminateWorker(): Promise<void> {
    return this.#downloader.terminate()
  }

  /** Runs a task once it is known which models there are. A later task takes the place of one that waits. */
  runWithCatalogue(task: () => unknown): void {
    this.#heldTask = task
    void this.whenModelCatalogReady().then(() => {
      const held = this.#heldTask
      this.#heldTask = null
      held?.()
    })
  }

  /** Nothing that a person has asked for goes on after them. */
  endSession(): Promise<void> {
    this.#heldTask = null
    this.setPreferredModelName(null)
    return this.terminateWorker()
  }

  protected downloadUnderWay(modelId: string): Promise<unknown> | undefined {
    const ensure = this.#ensures.get(modelId)
    return ensure?.isDownloading ? ensure.folder : undefined
  }

  #cancel(modelId: string): void {
    const ensure = this.#ensures.get(modelId)
    if (ensure) ensure.isCancelled = true
    this.#downloader.cancel(modelId)
    this.#downloader.cancel(projectorRequestOf(modelId))
  }

  #startEnsure(model: ModelDescriptor): Ensure {
    const listeners = new Set<OnProgress>()
    const tell: OnProgress = (progress) => {
      for (const listener of listeners) listener(progress)
    }
    const ensure: Ensure = {
      listeners,
      isDownloading: false,
      isCancelled: false,
      folder: this.#performEnsure(model, tell).finally(() => this.#ensures.delete(model.id)),
    }
    this.#ensures.set(model.id, ensure)
    return ensure
  }

  async #performEnsure(model: ModelDescriptor, tell: OnProgress): Promise<string> {
    await this.#startupCleanup
    const { id, validationFile } = model
    const folder = this.#files.folderOf(model)
    const isHere = await this.#files.isHere(model)
    logger.info(
      `checked model cache id=${quoted(id)} validationFile=${quoted(validationFile)} path=${quoted(this.#files.fileOf(model))} alreadyDownloaded=${isHere}`,
    )
    if (isHere) {
      // Nobody who wants a text waits for the model's eyes: without a network that would take half a minute.
      void this.#ensureVisionProjector(model)
      return folder
    }
    const space = await this.#checkDiskSpaceFor(model)
    if (!space.fits) {
      const required = space.requiredMb * MODEL_DOWNLOAD_SPACE_HEADROOM
      const freeMb = space.freeMb ?? 0
      throw new DownloadError(
        `Not enough space on device — needs ${gigabytes(required)} GB but only ${gigabytes(freeMb)} GB is free. Free up space and try again.`,
        { reason: 'no-space', requiredMb: Math.ceil(required), freeMb },
      )
    }
    await this.#download(model, tell)
    await this.#ensureVisionProjector(model)
    void this.#pruneOldModelDirs()
    return folder
  }

  /** What a broken download has brought already needs no more room. */
  async #checkDiskSpaceFor(model: ModelDescriptor) {
    const requiredMb = this.findModelByDescriptor(model)?.fileSizeMb ?? 0
    const freeMb = await this.#files.freeSpaceMb()
    const available = freeMb === null ? null : freeMb + (await this.#files.partialSizeMb(model))
    return { requiredMb, freeMb, fits: hasEnoughSpaceForDownload(available, requiredMb) }
  }

  async #download(model: ModelDescriptor, tell: OnProgress): Promise<void> {
    const { id, isFlatZip, modelPath, validationFile } = model
    const url = this.findModelByDescriptor(model)?.fileUrl
    const folder = this.#files.folderOf(model)
    if (!url) {
      const ids =
        this.getGenAIModelReferenceModels()?.map(({ fileUrl }) => deriveModelCacheDir(fileUrl)) ?? []
      logger.error(`No download URL for id=${quoted(id)}. Known catalog ids=[${ids.join(', ')}]`)
      throw new DownloadError(
        `[ModelDownloadManager]: Cannot download ${id} -- API model configs not yet available`,
      )
    }
    logger.info(
      `model id=${quoted(id)} not cached — downloading from url=${quoted(url)} -> ${quoted(folder)}`,
    )
    const ensure = this.#ensures.get(id)
    if (ensure?.isCancelled) throw new DownloadCancelledError(id)
    if (ensure) ensure.isDownloading = true
    const what = { requestId: id, url }
    await this.#downloader.download(
      isZipUrl(url)
        ? {
            ...what,
            type: 'download-archive',
            ...(isFlatZip ? { folder } : { folder: this.#files.cacheDir, contentPath: modelPath }),
          }
        : { ...what, type: 'download-file', folder, fileName: validationFile },
      tell,
    )
    await this.#files.accept(model)
  }

  /** Never fails: without it the model runs and sees no pictures. */
  async #ensureVisionProjector(model: ModelDescriptor): Promise<void> {
    const { id, projectorFileUrl: url } = model
    const requestId = projectorRequestOf(id)
    if (this.#downloader.isDownloading(requestId)) return
    const folder = this.#files.folderOf(model)
    const present = await resolveProjectorPath(folder)
    if (!url) {
      if (!present && this.findModelByDescriptor(model)?.supportsVisionInput)
        logger.warn(
          `Model id=${quoted(id)} advertises image input but has no vision projector — the catalog entry has no visionProjectorFileUrl, so it will run text-only.`,
        )
      return
    }
    const fileName = getUrlFileName(url)
    // Another caller may have looked at the same time.
    if (!fileName || present === join(folder, fileName) || this.#downloader.isDownloading(requestId)) return
    try {
      await this.#downloader.download({ type: 'download-file', requestId, url, folder, fileName })
      logger.info(`Vision projector ready for id=${quoted(id)} (${quoted(fileName)})`)
    } catch (error) {
      logger.warn(
        `Vision projector download failed for id=${quoted(id)} — the model will run text-only:`,
        error instanceof DownloadCancelledError ? 'cancelled' : error,
      )
    }
  }

  async #pruneOldModelDirs(): Promise<void> {
    const offered = this.getGenAIModelReferenceModels() ?? []
    const kept = [...KNOWN_MODEL_CACHE_SUBDIRS, ...offered.map(({ fileUrl }) => deriveModelCacheDir(fileUrl))]
    await this.#files.deleteAllBut(new Set(kept))
  }
}
