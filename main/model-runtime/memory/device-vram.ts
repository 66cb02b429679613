import { createLogger } from '#main/node'
import type { LlamaBuilds } from '../builds/index.ts'
import { detectDeviceCapabilities } from '../device/index.ts'
import type { MemoryPools } from './memory-pools.ts'

const logger = createLogger('[DeviceVram]')

/** Knows how much memory the graphics card has that models would run on. */
export class DeviceVram {
  readonly #builds: LlamaBuilds
  readonly #pools: MemoryPools
  #known: Promise<number | null> | null = null

  constructor(builds: LlamaBuilds, pools: MemoryPools) {
    this.#builds = builds
    this.#pools = pools
  }

  /** In MiB; null when nothing here can tell. Found out once, unless `force` has it found out anew. */
  detectDeviceVramMb(force = false): Promise<number | null> {
    if (force || !this.#known) this.#known = this.#detect()
    return this.#known
  }

  resetDeviceVramCache(): void {
    this.#known = null
  }

  async #detect(): Promise<number | null> {
    try {
      const [capabilities, vendors] = await Promise.all([
        detectDeviceCapabilities(),
        this.#builds.detectGpuVendors(),
      ])
      const candidates = this.#builds.resolveLaunchCandidates(capabilities, vendors)
      const candidate = candidates.find(({ accelerator }) => accelerator !== 'cpu')
      if (!candidate) return null
      const pool = await this.#pools.detectInferenceMemoryPool(candidate, capabilities.ramMb)
      return pool.kind === 'gpu' && pool.totalMb > 0 ? Math.round(pool.totalMb) : null
    } catch (error) {
      logger.warn('VRAM probe failed; reporting unknown', error)
      return null
    }
  }
}
