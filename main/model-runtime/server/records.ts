import type { KvCacheType, LlamaBackendInfo, LlamaEndpoint, LlamaFlavorId } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'

/** What somebody needs the server for. Only the first two must be given. */
export interface LlamaLaunchConfig {
  /** The best first. */
  readonly candidates: readonly LlamaLaunchCandidate[]
  readonly modelPath: string
  /** What lets the model see pictures. */
  readonly projectorPath?: string
  /** In tokens, like the next two. */
  readonly contextSize?: number
  /** A running server that holds less is started anew. */
  readonly minContextSize?: number
  /** On a graphics card the server finds out how much it can hold, at least this. */
  readonly fitMinContextSize?: number
  readonly parallel?: number
  readonly slotSavePath?: string
  readonly memoryMode?: 'standard' | 'long'
  readonly startFlavorId?: LlamaFlavorId
  readonly host?: string
  readonly readyTimeoutMs?: number
  /** Only to see whether it works: nothing is remembered of its failure. */
  readonly trial?: boolean
  readonly cacheTypeK?: KvCacheType
  readonly cacheTypeV?: KvCacheType
  readonly promptCacheRamMiB?: number
  readonly fitTargetMiB?: number
  readonly projectorReserveMiB?: number
  readonly batchSize?: number
  readonly ubatchSize?: number
  readonly lazyReads?: boolean
  readonly verbose?: boolean
}

/** How a server ended that nobody had asked to. */
export interface LlamaCrashInfo {
  readonly exitCode: number | null
  readonly exitSignal: string | null
  readonly backend: 'cpu' | 'gpu'
  readonly likelyOOM: boolean
  readonly likelyDriverCrash: boolean
  readonly stderrTail: string
  readonly timestamp: number
}

/** Owns the one `llama-server` of this computer. Whoever needs the model asks it for a running one. */
export interface LlamaServerManager {
  /** Starts the server unless it runs and is good enough. */
  ensureStarted(config: LlamaLaunchConfig): Promise<LlamaEndpoint>
  stop(): Promise<void>
  /** Ends a server that runs another model, so that its memory is free when the next one is measured. */
  stopForModel(modelPath: string): Promise<void>
  whenStopped(): Promise<void>
  /** All of these are null while no server is ready. */
  getEndpoint(): LlamaEndpoint | null
  getLaunchConfig(): LlamaLaunchConfig | null
  getActiveContextSize(): number | null
  getActiveModelPath(): string | null
  getActiveModalities(): { readonly vision: boolean; readonly audio: boolean } | null
  /** Of the last start, also when the server is gone. */
  getActiveBackendInfo(): LlamaBackendInfo
  /** In MiB; 0 while it isn't known. */
  getEstimatedFootprintMb(): number
  /** How the server was lost, told once. */
  takeLastCrashInfo(): LlamaCrashInfo | null
  readonly isReady: boolean
  /** Somebody waits for what the model writes, until they call what this returns. */
  holdInteractive(): () => void
}
