import type { KvCacheType, LlamaFlavorId } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import type { MemoryTiering } from '../memory/index.ts'
import type { ServerCrashInfo } from '../process/index.ts'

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
  /** What the window was sized from; tells what the server holds. */
  readonly memoryTiering?: MemoryTiering
  readonly verbose?: boolean
}

export type LlamaCrashInfo = ServerCrashInfo

/** What the model understands beside text. */
export interface LlamaModalities {
  readonly vision: boolean
  readonly audio: boolean
}
