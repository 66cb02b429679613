import type { UtilityProcess } from 'electron'
import { BuildDownloads, Downloader } from '#main/downloads'
import { LLAMA_SERVER_EXE, type LlamaBuilds } from '#main/model-runtime/builds'
import { createLogger } from '#main/node'
import {
  isDownloadFlavor,
  LLAMA_FLAVORS,
  type LlamaBuildSource,
  type LlamaBuildUpdate,
  type LlamaFlavorId,
  llamaDownloadUrl,
  llamaFlavor,
  llamaFlavorTag,
} from '#shared/models'

const logger = createLogger('[LlamaBinaryManager]:')

interface ManagerParts {
  readonly builds: Pick<LlamaBuilds, 'downloadedLlamaRoot' | 'resolveFlavorLadder'>
  readonly source: LlamaBuildSource
  readonly forkWorker: () => UtilityProcess
  readonly broadcast: (update: LlamaBuildUpdate) => void
  readonly platform?: NodeJS.Platform
}

const isFlavor = (name: string): name is LlamaFlavorId => Object.hasOwn(LLAMA_FLAVORS, name)

/** Fetches builds of the server for language models. */
export class LlamaBinaryManager extends BuildDownloads<LlamaFlavorId> {
  readonly #downloader: Downloader

  constructor({ builds, source, forkWorker, ...parts }: ManagerParts) {
    const downloader = new Downloader(forkWorker, logger)
    super({
      ...parts,
      builds,
      root: builds.downloadedLlamaRoot,
      program: LLAMA_SERVER_EXE,
      isFlavor,
      tagOf: (id) => llamaFlavorTag(id, source),
      archiveOf: (id) =>
        isDownloadFlavor(id) ? { url: llamaDownloadUrl(id, source), sha256: llamaFlavor(id).sha256 } : null,
      downloader,
      logger,
    })
    this.#downloader = downloader
  }

  terminateWorker(): Promise<void> {
    return this.#downloader.terminate()
  }
}
