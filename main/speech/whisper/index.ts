/** Whisper on this computer: its server, its builds and its models. */
export type { SharedWhisperServer, WhisperAssetManager, WhisperServerManager } from './contract.ts'
export { WhisperServerStartCancelledError } from './errors.ts'
export { createModelProgressTracker } from './model-progress.ts'
export { resolveChosenWhisperModelId, runnableWhisperModels } from './model-tiers.ts'
export type {
  RunningWhisperServer,
  WhisperAssetProgress,
  WhisperCrashInfo,
  WhisperModelTiers,
  WhisperServerRequest,
} from './records.ts'
