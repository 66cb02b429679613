import type { LlamaAccelerator, LlamaFlavorId } from '#shared/models'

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
