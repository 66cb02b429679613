/** Has the running model server write texts. Workers use it too. */
export type {
  GenerationCallbacks,
  GenerationClient,
  GenerationClientConfig,
  GenerationRequest,
  GenerationResult,
  GenerationStats,
} from './records.ts'
