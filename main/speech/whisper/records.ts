import type { ServerCrashInfo } from '#main/model-runtime/process'
import type { WhisperEndpoint } from '#main/whisperWorker/server'
import type { WhisperBackendInfo, WhisperFlavor, WhisperFlavorId, WhisperModelId } from '#shared/speech'

/** One build of the server that can be tried on this computer. */
export interface WhisperLaunchCandidate {
  readonly flavorId: WhisperFlavorId
  readonly serverBinaryPath: string
  readonly accelerator: WhisperFlavor['accelerator']
}

/** What the server is started with. */
export interface WhisperServerConfig {
  /** The best first, and one at least. */
  readonly candidates: readonly WhisperLaunchCandidate[]
  readonly modelPath: string
  readonly threads: number
  /** Without a region: "en". */
  readonly language: string
  /** What tells speech from silence; null where it is missing. */
  readonly vadModelPath: string | null
  readonly verbose?: boolean
  readonly host?: string
  readonly readyTimeoutMs?: number
}

export type WhisperCrashInfo = ServerCrashInfo

/** How a model or a build comes to this computer. "ready" comes last; a failure ends the call instead. */
export interface WhisperAssetProgress {
  readonly status: 'download' | 'progress' | 'extracting' | 'ready'
  /** From 0 to 100, of the step that the status names; missing while nobody can tell. */
  readonly progress?: number
}

/** The models for this computer: the one that it gets unless somebody chooses, and the largest it can run. */
export interface WhisperModelTiers {
  readonly defaultId: WhisperModelId
  readonly maxId: WhisperModelId
}

/** What somebody needs the server for. */
export interface WhisperServerRequest {
  /** Without a region; "en" when empty. */
  readonly languageCode?: string
  /** The person's setting: the id of a model, or "auto". One that isn't here yet is fetched meanwhile. */
  readonly modelChoice?: string
  /** This model, whatever the computer and the person say. */
  readonly modelIdOverride?: WhisperModelId
  /** Of the model's download. */
  readonly onProgress?: (progress: WhisperAssetProgress) => void
  /** Asked before a process is started. */
  readonly isCancelled?: () => boolean
  readonly verbose?: boolean
}

/** The server that runs for all who need it. */
export interface RunningWhisperServer {
  readonly modelId: WhisperModelId
  readonly modelPath: string
  readonly endpoint: WhisperEndpoint
  readonly backendInfo: WhisperBackendInfo
  readonly threads: number
}
