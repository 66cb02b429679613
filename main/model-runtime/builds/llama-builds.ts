import { join } from 'node:path'
import { type DeviceCapabilities, LLAMA_FLAVORS, type LlamaFlavorId } from '#shared/models'
import { type GpuReader, readGpus } from '../device/index.ts'
import { findExe } from './find-exe.ts'
import type { GpuVendors, LlamaLaunchCandidate } from './records.ts'
import { LLAMA_VULKAN_INTEL_ARGS, LLAMA_VULKAN_INTEL_ENV, vendorsOf } from './vulkan.ts'

/** The program's name, without the ending that Windows gives it. */
export const LLAMA_SERVER_EXE = 'llama-server'

export interface BuildPlaces {
  readonly isPackaged: boolean
  readonly appPath: string
  /** What an installed application has beside its code. */
  readonly resourcesPath: string | undefined
  readonly userData: string
}

const noVendors: GpuVendors = new Set()

/** Which builds of the server suit this computer, and where they are. */
export class LlamaBuilds {
  readonly #app: GpuReader
  readonly #platform: NodeJS.Platform
  readonly #bundledRoots: readonly string[]
  /** Holds a folder for each downloaded build, and what is remembered of models. */
  readonly downloadedLlamaRoot: string

  constructor(app: GpuReader, places: BuildPlaces, platform: NodeJS.Platform) {
    this.#app = app
    this.#platform = platform
    this.#bundledRoots = bundledLlamaRoots(places)
    this.downloadedLlamaRoot = join(places.userData, 'storage', 'llama')
  }

  /** Whose graphics cards there are; nobody's when the system doesn't tell. */
  async detectGpuVendors(): Promise<GpuVendors> {
    try {
      return vendorsOf(await readGpus(this.#app))
    } catch {
      return noVendors
    }
  }

  /** The builds for this computer, the best first. One that can be downloaded is among them before it is here. */
  resolveFlavorLadder(
    { platform, architecture, gpuAvailable }: DeviceCapabilities,
    vendors = noVendors,
  ): readonly LlamaFlavorId[] {
    if (platform === 'mac') return [architecture === 'arm64' ? 'mac-metal-arm64' : 'mac-x64']
    if (platform !== 'windows') return []
    if (architecture === 'arm64')
      return this.isFlavorInstalled('win-opencl-adreno-arm64')
        ? ['win-opencl-adreno-arm64', 'win-cpu-arm64']
        : ['win-cpu-arm64']
    if (architecture !== 'x64') return []
    if (!gpuAvailable) return ['win-cpu-x64']
    return [...(vendors.has('nvidia') ? ['win-cuda-x64' as const] : []), 'win-vulkan-x64', 'win-cpu-x64']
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

  serverBinaryPath(flavorId: LlamaFlavorId): string | null {
    for (const folder of this.flavorDirs(flavorId)) {
      const path = findExe(folder, LLAMA_SERVER_EXE, 4, this.#platform)
      if (path) return path
    }
    return null
  }

  isFlavorInstalled(flavorId: LlamaFlavorId): boolean {
    return this.serverBinaryPath(flavorId) !== null
  }

  /** Where a build may lie: shipped ones first. */
  flavorDirs(flavorId: LlamaFlavorId): readonly string[] {
    return [...this.#bundledRoots, this.downloadedLlamaRoot].map((root) => join(root, flavorId))
  }
}

const bundledLlamaRoots = ({ isPackaged, appPath, resourcesPath }: BuildPlaces): readonly string[] => [
  ...new Set([
    ...(isPackaged ? [] : [join(appPath, 'resources', 'llama')]),
    ...(resourcesPath ? [join(resourcesPath, 'llama')] : []),
  ]),
]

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
