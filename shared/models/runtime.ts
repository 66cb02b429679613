import type { LlamaAccelerator, LlamaFlavorId } from './llama.ts'

type ExecutionProvider =
  'CPUExecutionProvider' | 'DirectMLExecutionProvider' | 'QNNExecutionProvider' | 'CoreMLExecutionProvider'

/** What this computer has for models to run on. Everybody gets the same record and leaves it as it is. */
export interface DeviceCapabilities {
  readonly platform: 'windows' | 'mac' | 'linux' | 'unknown'
  readonly architecture: 'x64' | 'arm64' | 'x32' | 'arm32' | 'unknown'
  readonly cpuVendor: 'amd' | 'intel' | 'apple' | 'qualcomm' | 'unknown'
  /** As the system tells it; empty when it doesn't. */
  readonly cpuName: string
  /** Logical ones. */
  readonly cpuCores: number
  readonly ramMb: number
  readonly gpuAvailable: boolean
  readonly gpuType: 'DirectML' | 'Metal' | ''
  readonly npuAvailable: boolean
  readonly npuType: 'QNN' | 'DirectML_NPU' | 'Apple_Neural_Engine' | ''
  readonly npuName: string
  readonly npuTops: number
  readonly availableProviders: readonly ExecutionProvider[]
  readonly primaryProvider: ExecutionProvider
}

/** Where the running server answers. Every request but that for its health carries the key. */
export interface LlamaEndpoint {
  readonly host: string
  readonly port: number
  readonly apiKey: string
  /** Where it keeps conversations that were put aside. */
  readonly slotSaveDir?: string
  /** Changes with everything that makes them unusable. */
  readonly slotSnapshotKey?: string
}

/** What the server runs on. */
export interface LlamaBackendInfo {
  /** Missing before its first start. */
  readonly flavorId?: LlamaFlavorId
  readonly accelerator: LlamaAccelerator | 'unknown'
  /** It was made to run without the graphics card. */
  readonly cpuFallback: boolean
}

/** How the server stores what it has read. */
export type KvCacheType = 'f16' | 'q8_0'

export type InferenceProviderType = 'llama_server' | 'llama_chat'

export interface WorkflowCapability {
  readonly supported: boolean
  readonly code?: 'insufficient-ram'
  readonly reason?: string
  readonly ramMb?: number
  readonly requiredRamMb?: number
}

/** Why the person may have to wait. */
export type LoadNotice =
  | { readonly kind: 'firstRunSetup' }
  | { readonly kind: 'largeModel'; readonly modelName: string; readonly modelSizeGb: number }
  | { readonly kind: 'driverIssue' }
  /** A larger window is made ready for a long task. */
  | { readonly kind: 'longTask' }
