/** Whisper on this computer: its server, its builds and its models. */
export { UnsupportedWhisperOSVersionError, WhisperServerStartCancelledError } from './errors.ts'
export { createModelProgressTracker } from './model-progress.ts'
export { resolveChosenWhisperModelId, runnableWhisperModels } from './model-tiers.ts'
export type {
  RunningWhisperServer,
  WhisperAssetProgress,
  WhisperServerRequest,
} from './records.ts'
export { SharedWhisperServer } from './shared-whisper-server.ts'
export { WhisperAssetManager } from './whisper-asset-manager.ts'
export { WhisperBuilds } from './whisper-builds.ts'
export { WhisperServerManager } from './whisper-server-manager.ts'
