import type { WhisperEndpoint } from '#main/whisperWorker/server'
import type { WhisperModelId } from '#shared/speech'
import type {
  RunningWhisperServer,
  WhisperAssetProgress,
  WhisperCrashInfo,
  WhisperModelTiers,
  WhisperServerRequest,
} from './records.ts'

/** Owns the one server process. */
export interface WhisperServerManager {
  /** The server answers. False once it has ended, whoever ended it. */
  readonly isRunning: boolean
  /** Null while no server is ready. */
  getEndpoint(): WhisperEndpoint | null
  /** How the server was lost, told once. */
  takeLastCrashInfo(): WhisperCrashInfo | null
  /** Ends the server, and a start that is under way. */
  stop(): Promise<void>
}

/** Decides what the server runs, and has it run. */
export interface SharedWhisperServer {
  /**
   * Has the model here and the server ready, or gives the one that runs. Fails with a
   * `WhisperServerStartCancelledError` when nobody needs it any more.
   */
  ensureSharedWhisperServer(request?: WhisperServerRequest): Promise<RunningWhisperServer>
  resolveDictationModelTiers(): Promise<WhisperModelTiers>
}

/** Has models here before they are needed. */
export interface WhisperAssetManager {
  isModelDownloaded(modelId: WhisperModelId): boolean
  /** Gives the model's file. Ends with a `DownloadCancelledError` when somebody cancels it. */
  ensureModel(modelId: WhisperModelId, onProgress?: (progress: WhisperAssetProgress) => void): Promise<string>
  cancelModelDownload(modelId: WhisperModelId): void
  /** Cancels all but this one. */
  cancelModelDownloads(keep?: WhisperModelId | null): void
}
