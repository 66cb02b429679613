import { readFileSync } from 'node:fs'
import { readdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { UtilityProcess } from 'electron'
import { Downloader } from '#main/downloads'
import { findExe, type GpuVendors, LLAMA_SERVER_EXE, type LlamaBuilds } from '#main/model-runtime/builds'
import { createLogger, STAGING_SUFFIX } from '#main/node'
import {
  type DeviceCapabilities,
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

type OnUpdate = (update: LlamaBuildUpdate) => void

interface ManagerParts {
  readonly builds: Pick<LlamaBuilds, 'downloadedLlamaRoot' | 'resolveFlavorLadder'>
  readonly source: LlamaBuildSource
  readonly forkWorker: () => UtilityProcess
  readonly broadcast: OnUpdate
  readonly platform?: NodeJS.Platform
}

const isFlavor = (name: string): name is LlamaFlavorId => Object.hasOwn(LLAMA_FLAVORS, name)

/** Whoever sits on the line could put another program into an archive that nothing vouches for. */
const isTrustworthy = (url: string, sha256: string | undefined): boolean => {
  if (sha256) return true
  const { protocol, hostname } = new URL(url)
  return protocol === 'https:' || ['127.0.0.1', 'localhost', '[::1]'].includes(hostname)
}

/** Fetches the builds of the model server that aren't shipped, for computers that gain by them. */
export class LlamaBinaryManager {
  readonly #parts: ManagerParts
  readonly #root: string
  readonly #downloader: Downloader
  readonly #active = new Map<LlamaFlavorId, Promise<string>>()
  readonly #listeners = new Map<LlamaFlavorId, Set<OnUpdate>>()

  constructor(parts: ManagerParts) {
    this.#parts = parts
    this.#root = parts.builds.downloadedLlamaRoot
    this.#downloader = new Downloader(parts.forkWorker, logger)
  }

  flavorDir(flavorId: LlamaFlavorId): string {
    return join(this.#root, flavorId)
  }

  /** Names the build that the folder holds. It is written last, so a folder without it is unfinished. */
  tagFile(flavorId: LlamaFlavorId): string {
    return join(this.flavorDir(flavorId), '.tag')
  }

  binaryPath(flavorId: LlamaFlavorId): string | null {
    return findExe(this.flavorDir(flavorId), LLAMA_SERVER_EXE, undefined, this.#parts.platform)
  }

  /** Whether the build is here, and the one that is wanted now. */
  isCurrent(flavorId: LlamaFlavorId): boolean {
    try {
      const tag = readFileSync(this.tagFile(flavorId), 'utf8').trim()
      return tag === llamaFlavorTag(flavorId, this.#parts.source) && this.binaryPath(flavorId) !== null
    } catch {
      return false
    }
  }

  /** Deletes builds that are unfinished or out of date. */
  async cleanupStale(): Promise<void> {
    const entries = await readdir(this.#root, { withFileTypes: true }).catch(() => [])
    for (const entry of entries) {
      const { name } = entry
      const isStale = name.endsWith(STAGING_SUFFIX) || (isFlavor(name) && !this.isCurrent(name))
      if (entry.isDirectory() && isStale)
        await rm(join(this.#root, name), { recursive: true, force: true }).catch(() => undefined)
    }
  }

  /** Gives the build's program; null for a build that isn't to be had this way. Callers share a download. */
  async ensureFlavorDownloaded(flavorId: LlamaFlavorId, onUpdate?: OnUpdate): Promise<string | null> {
    if (!isDownloadFlavor(flavorId)) return null
    const present = this.isCurrent(flavorId) ? this.binaryPath(flavorId) : null
    if (present) {
      onUpdate?.({ flavorId, status: 'ready' })
      return present
    }
    const listeners = this.#listeners.get(flavorId) ?? new Set()
    this.#listeners.set(flavorId, listeners)
    if (onUpdate) listeners.add(onUpdate)
    try {
      const download =
        this.#active.get(flavorId) ??
        this.#download(flavorId, (update) => {
          for (const listener of listeners) listener(update)
        }).finally(() => this.#active.delete(flavorId))
      this.#active.set(flavorId, download)
      return await download
    } finally {
      if (onUpdate) listeners.delete(onUpdate)
    }
  }

  /** Fetches the best build for this computer behind everything else. Until it is here the shipped ones serve. */
  async prefetchBestFlavor(
    capabilities: DeviceCapabilities,
    vendors: GpuVendors,
  ): Promise<LlamaFlavorId | null> {
    const { builds, broadcast } = this.#parts
    const flavorId = builds.resolveFlavorLadder(capabilities, vendors).find(isDownloadFlavor)
    if (!flavorId || this.isCurrent(flavorId)) return null
    logger.info(`prefetching accelerated flavor "${flavorId}" in background`)
    try {
      await this.ensureFlavorDownloaded(flavorId, broadcast)
      return flavorId
    } catch (error) {
      const { message } = error as Error
      logger.warn(`background prefetch of "${flavorId}" failed (will use bundled fallback): ${message}`)
      return null
    }
  }

  terminateWorker(): Promise<void> {
    return this.#downloader.terminate()
  }

  async #download(flavorId: LlamaFlavorId, tell: OnUpdate): Promise<string> {
    const { source } = this.#parts
    const { sha256 } = llamaFlavor(flavorId)
    const url = llamaDownloadUrl(flavorId, source)
    if (!isTrustworthy(url, sha256)) throw new Error(`Nothing vouches for what comes from ${url}`)
    const folder = this.flavorDir(flavorId)
    await rm(folder, { recursive: true, force: true }).catch(() => undefined)
    await this.#downloader.download(
      { type: 'download-archive', requestId: flavorId, url, folder, sha256 },
      (progress) => tell({ ...progress, flavorId }),
    )
    const program = this.binaryPath(flavorId)
    if (!program) {
      await rm(folder, { recursive: true, force: true })
      throw new Error(`[LlamaBinaryManager]: downloaded ${flavorId} but ${LLAMA_SERVER_EXE} was not found`)
    }
    const tag = llamaFlavorTag(flavorId, source)
    await writeFile(this.tagFile(flavorId), tag)
    logger.info(`"${flavorId}" ready at ${program} (tag ${tag})`)
    tell({ flavorId, status: 'ready' })
    return program
  }
}
