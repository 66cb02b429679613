import { readFileSync } from 'node:fs'
import { readdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { findExe, type GpuVendors } from '#main/model-runtime/builds'
import { arrivesUntouched, type Logger, STAGING_SUFFIX } from '#main/node'
import type { DeviceCapabilities, ServerBuildUpdate } from '#shared/models'
import type { Downloader } from './downloader.ts'
import { SharedDownloads } from './shared-downloads.ts'

interface BuildArchive {
  readonly url: string
  /** The archive's digest, in hexadecimal. */
  readonly sha256?: string
}

interface BuildDownloadsParts<FlavorId extends string> {
  readonly builds: {
    resolveFlavorLadder(capabilities: DeviceCapabilities, vendors: GpuVendors): readonly FlavorId[]
  }
  /** Holds a folder for each build, and perhaps others. */
  readonly root: string
  /** The program's name, without the ending that Windows gives it. */
  readonly program: string
  /** Names the build that is wanted now. */
  readonly tagOf: (flavorId: FlavorId) => string
  /** Null for a build that isn't to be had this way. */
  readonly archiveOf: (flavorId: FlavorId) => BuildArchive | null
  /** Whether a folder of this name holds a build. */
  readonly isFlavor: (name: string) => name is FlavorId
  readonly downloader: Downloader
  readonly logger: Logger
  /** Hears of what nobody asked for. */
  readonly broadcast?: (update: ServerBuildUpdate<FlavorId>) => void
  readonly platform?: NodeJS.Platform
}

type OnUpdate<FlavorId extends string> = (update: ServerBuildUpdate<FlavorId>) => void

/** Whether nobody can have put another program into an archive on its way. */
const isTrustworthy = ({ url, sha256 }: BuildArchive): boolean => Boolean(sha256) || arrivesUntouched(url)

/** Fetches the builds of a model server that aren't shipped, for computers that gain by them. */
export class BuildDownloads<FlavorId extends string> {
  readonly #parts: BuildDownloadsParts<FlavorId>
  readonly #downloads = new SharedDownloads<ServerBuildUpdate<FlavorId>, string>()

  constructor(parts: BuildDownloadsParts<FlavorId>) {
    this.#parts = parts
  }

  flavorDir(flavorId: FlavorId): string {
    return join(this.#parts.root, flavorId)
  }

  /** Names the build that the folder holds. It is written last, so a folder without it is unfinished. */
  tagFile(flavorId: FlavorId): string {
    return join(this.flavorDir(flavorId), '.tag')
  }

  binaryPath(flavorId: FlavorId): string | null {
    const { program, platform } = this.#parts
    return findExe(this.flavorDir(flavorId), program, undefined, platform)
  }

  /** Whether the build is here, and the one that is wanted now. */
  isCurrent(flavorId: FlavorId): boolean {
    try {
      const tag = readFileSync(this.tagFile(flavorId), 'utf8').trim()
      return tag === this.#parts.tagOf(flavorId) && this.binaryPath(flavorId) !== null
    } catch {
      return false
    }
  }

  /** Deletes builds that are unfinished or out of date. */
  async cleanupStale(): Promise<void> {
    const { root, isFlavor } = this.#parts
    const entries = await readdir(root, { withFileTypes: true }).catch(() => [])
    for (const entry of entries) {
      const { name } = entry
      const isStale = name.endsWith(STAGING_SUFFIX) || (isFlavor(name) && !this.isCurrent(name))
      if (entry.isDirectory() && isStale)
        await rm(join(root, name), { recursive: true, force: true }).catch(() => undefined)
    }
  }

  /** Gives the build's program; null for a build that isn't to be had this way. Callers share a download. */
  async ensureFlavorDownloaded(flavorId: FlavorId, onUpdate?: OnUpdate<FlavorId>): Promise<string | null> {
    const archive = this.#parts.archiveOf(flavorId)
    if (!archive) return null
    const present = this.isCurrent(flavorId) ? this.binaryPath(flavorId) : null
    if (present) {
      onUpdate?.({ flavorId, status: 'ready' })
      return present
    }
    return this.#downloads.join(flavorId, onUpdate, (tell) => this.#download(flavorId, archive, tell))
  }

  /** Fetches the best build for this computer behind everything else. Until it is here the shipped ones serve. */
  async prefetchBestFlavor(capabilities: DeviceCapabilities, vendors: GpuVendors): Promise<FlavorId | null> {
    const { builds, archiveOf, broadcast, logger } = this.#parts
    const flavorId = builds.resolveFlavorLadder(capabilities, vendors).find((id) => archiveOf(id) !== null)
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

  async #download(flavorId: FlavorId, archive: BuildArchive, tell: OnUpdate<FlavorId>): Promise<string> {
    const { downloader, program: name, tagOf, logger } = this.#parts
    const { url, sha256 } = archive
    if (!isTrustworthy(archive)) throw new Error(`Nothing vouches for what comes from ${url}`)
    const folder = this.flavorDir(flavorId)
    await rm(folder, { recursive: true, force: true }).catch(() => undefined)
    await downloader.download(
      { type: 'download-archive', requestId: flavorId, url, folder, sha256 },
      (progress) => tell({ ...progress, flavorId }),
    )
    const program = this.binaryPath(flavorId)
    if (!program) {
      await rm(folder, { recursive: true, force: true })
      throw new Error(`Downloaded ${flavorId} but ${name} was not found`)
    }
    const tag = tagOf(flavorId)
    await writeFile(this.tagFile(flavorId), tag)
    logger.info(`"${flavorId}" ready at ${program} (tag ${tag})`)
    tell({ flavorId, status: 'ready' })
    return program
  }
}
