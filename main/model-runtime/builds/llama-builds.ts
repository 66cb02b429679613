import { join } from 'node:path'
import { type DeviceCapabilities, LLAMA_FLAVORS, type LlamaFlavorId } from '#shared/models'
import { type GpuReader, readGpus } from '../device/index.ts'
import type { GpuVendors, LlamaLaunchCandidate } from './records.ts'
import { type BuildPlaces, ServerBuilds } from './server-builds.ts'
import { LLAMA_VULKAN_INTEL_ARGS, LLAMA_VULKAN_INTEL_ENV, vendorsOf } from './vulkan.ts'

/** The program's name, without the ending that Windows gives it. */
export const LLAMA_SERVER_EXE = 'llama-server'

const noVendors: GpuVendors = new Set()

/** The builds of the server for language models. */
export class LlamaBuilds extends ServerBuilds<LlamaFlavorId> {
  readonly #app: GpuReader
  /** Holds a folder for each downloaded build, and what is remembered of models. */
  readonly downloadedLlamaRoot: string
  /** The server puts conversations aside there. */
  readonly slotFolder: string

  constructor(app: GpuReader, places: BuildPlaces, platform: NodeJS.Platform) {
    const downloadedLlamaRoot = join(places.userData, 'storage', 'llama')
    super({
      program: LLAMA_SERVER_EXE,
      folder: 'llama',
      downloadedRoot: downloadedLlamaRoot,
      places,
      platform,
    })
    this.#app = app
    this.downloadedLlamaRoot = downloadedLlamaRoot
    this.slotFolder = join(downloadedLlamaRoot, 'slots')
  }

  /** Whose graphics cards there are; nobody's when the system doesn't tell. */
  async detectGpuVendors(): Promise<GpuVendors> {
    try {
      return vendorsOf(await readGpus(this.#app))
    } catch {
      return noVendors
    }
  }

  /** The best that is here, or else the last resort. */
  selectLlamaFlavor(capabilities: DeviceCapabilities, vendors?: GpuVendors): LlamaFlavorId | null {
    const ladder = this.resolveFlavorLadder(capabilities, vendors)
    return ladder.find((flavorId) => this.isFlavorInstalled(flavorId)) ?? ladder.at(-1) ?? null
  }

  /** What can be started here, the best first. */
  resolveLaunchCandidates(
    capabilities: DeviceCapabilities,
    vendors: GpuVendors,
  ): readonly LlamaLaunchCandidate[] {
    return this.resolveFlavorLadder(capabilities, vendors).flatMap((flavorId) => {
      const serverBinaryPath = this.serverBinaryPath(flavorId)
      if (!serverBinaryPath) return []
      const { accelerator } = LLAMA_FLAVORS[flavorId]
      const isIntelOnly = accelerator === 'vulkan' && vendors.has('intel') && !vendors.has('nvidia')
      return {
        flavorId,
        serverBinaryPath,
        accelerator,
        gpuLayers: accelerator === 'cpu' ? 0 : 'auto',
        ...(isIntelOnly && { env: LLAMA_VULKAN_INTEL_ENV, args: LLAMA_VULKAN_INTEL_ARGS }),
      }
    })
  }
}

/** The same build on a graphics card that shares the computer's memory, which may hold more. */
export const sharedMemoryVulkanCandidate = (
  { flavorId, serverBinaryPath, accelerator }: LlamaLaunchCandidate,
  device: { readonly id: string; readonly description: string },
): LlamaLaunchCandidate => {
  const isIntel = /\bintel\b/i.test(device.description)
  return {
    flavorId,
    serverBinaryPath,
    accelerator,
    gpuLayers: 'auto',
    deviceId: device.id,
    args: ['--device', device.id, ...(isIntel ? LLAMA_VULKAN_INTEL_ARGS : [])],
    ...(isIntel && { env: LLAMA_VULKAN_INTEL_ENV }),
  }
}
