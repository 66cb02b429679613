import { join } from 'node:path'
import type { DeviceCapabilities } from '#shared/models'
import { findExe } from './find-exe.ts'
import type { GpuVendors } from './records.ts'

export interface BuildPlaces {
  readonly isPackaged: boolean
  readonly appPath: string
  /** What an installed application has beside its code. */
  readonly resourcesPath: string | undefined
  readonly userData: string
}

const noVendors: GpuVendors = new Set()

/** Every server of models has these builds. */
type CommonFlavorId =
  | 'mac-metal-arm64'
  | 'mac-x64'
  | 'win-opencl-adreno-arm64'
  | 'win-cpu-arm64'
  | 'win-cuda-x64'
  | 'win-vulkan-x64'
  | 'win-cpu-x64'

interface ServerBuildsOptions {
  /** The program's name, without the ending that Windows gives it. */
  readonly program: string
  /** Holds the shipped builds, among the resources. */
  readonly folder: string
  readonly downloadedRoot: string
  readonly places: BuildPlaces
  readonly platform: NodeJS.Platform
}

/** Which builds of a server suit this computer, and where they are. */
export class ServerBuilds<FlavorId extends string> {
  readonly #options: ServerBuildsOptions
  /** Each holds a folder for every shipped build. */
  readonly bundledRoots: readonly string[]

  constructor(options: ServerBuildsOptions) {
    this.#options = options
    const { folder, places } = options
    const { isPackaged, appPath, resourcesPath } = places
    this.bundledRoots = [
      ...new Set([
        ...(isPackaged ? [] : [join(appPath, 'resources', folder)]),
        ...(resourcesPath ? [join(resourcesPath, folder)] : []),
      ]),
    ]
  }

  serverBinaryPath(flavorId: FlavorId | CommonFlavorId): string | null {
    const { program, platform } = this.#options
    for (const folder of this.flavorDirs(flavorId)) {
      const path = findExe(folder, program, 4, platform)
      if (path) return path
    }
    return null
  }

  isFlavorInstalled(flavorId: FlavorId | CommonFlavorId): boolean {
    return this.serverBinaryPath(flavorId) !== null
  }

  /** Where a build may lie: shipped ones first. */
  flavorDirs(flavorId: FlavorId | CommonFlavorId): readonly string[] {
    return [...this.bundledRoots, this.#options.downloadedRoot].map((root) => join(root, flavorId))
  }

  /** The builds for this computer, the best first. One that can be downloaded is among them before it is here. */
  resolveFlavorLadder(
    { platform, architecture, gpuAvailable }: DeviceCapabilities,
    vendors = noVendors,
  ): readonly CommonFlavorId[] {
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
}
