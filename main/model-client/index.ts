/** Has the running model server write texts. Workers use it too. */
export {
  clampSummarizeOutput,
  countTokens,
  estimateContentTokens,
  getGeneratePromptBudget,
  getSummarizeInputBudget,
  getTransformInputBudget,
  SUMMARIZE_MAX_INPUT_TOKENS,
  SUMMARIZE_MAX_INPUT_TOKENS_CPU,
} from './budgets.ts'
export { chunkedSummarize } from './chunked-summarize.ts'
export { chunkedTransform } from './chunked-transform.ts'
export { buildGenerationClientConfig } from './config.ts'
export { LlamaServerProvider } from './llama-server-provider.ts'
export type { ChunkStep } from './piece-writer.ts'
export type {
  GenerationClient,
  GenerationClientConfig,
  GenerationRequest,
  GenerationResult,
} from './records.ts'
export { getFromServer, postToServer, refusalOf } from './requests.ts'
export {
  conversationSnapshotName,
  markServerUsed,
  prefixSnapshotName,
  removeSnapshots,
  restoreAgentSlot,
  restoreSnapshot,
  saveSnapshot,
  snapshotExists,
  takePrefixRestoreTurn,
} from './slot-cache.ts'
export { TokenLimitStrategy } from './token-limit-strategy.ts'
