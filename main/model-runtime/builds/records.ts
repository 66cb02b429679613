import type { DeviceCapabilities, LlamaAccelerator, LlamaFlavorId } from '#shared/models'

/** One build of the server that can be tried on this computer. */
export interface LlamaLaunchCandidate {
  readonly flavorId: LlamaFlavorId
  readonly serverBinaryPath: string
  readonly accelerator: LlamaAccelerator
  /** How much of the model the graphics card takes. */
  readonly gpuLayers: number | 'auto' | 'all'
  /** The device that `args` name, as the server lists it. */
  readonly deviceId?: string
  readonly env?: Readonly<Record<string, string>>
  readonly args?: readonly string[]
}

export type GpuVendors = ReadonlySet<'amd' | 'nvidia' | 'intel'>

/** Which builds of the server suit this computer, and where they are. */
export interface LlamaBuilds {
  detectGpuVendors(): Promise<GpuVendors>
  /** The best first. */
  resolveFlavorLadder(capabilities: DeviceCapabilities, vendors?: GpuVendors): readonly LlamaFlavorId[]
  selectLlamaFlavor(capabilities: DeviceCapabilities, vendors?: GpuVendors): LlamaFlavorId | null
  /** Those of the ladder that are installed. */
  resolveLaunchCandidates(
    capabilities: DeviceCapabilities,
    vendors: GpuVendors,
  ): readonly LlamaLaunchCandidate[]
  serverBinaryPath(flavorId: LlamaFlavorId): string | null
  isFlavorInstalled(flavorId: LlamaFlavorId): boolean
  /** Holds a folder for each downloaded build, and what is remembered of models. */
  readonly downloadedLlamaRoot: string
}
