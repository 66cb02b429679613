import { LLAMA_SLOT, type LlamaEndpoint, MAX_NEW_TOKENS } from '#shared/models'
import type { GenerationClientConfig } from './records.ts'

/** How everybody's client of the running server is made. The context is what the server holds, in tokens. */
export const buildGenerationClientConfig = (
  endpoint: LlamaEndpoint,
  contextSize: number,
  { modelPath, verbose = false }: Pick<GenerationClientConfig, 'modelPath' | 'verbose'> = {},
): GenerationClientConfig => ({
  endpoint,
  ...(modelPath !== undefined && { modelPath }),
  contextSize,
  maxTokens: Math.min(MAX_NEW_TOKENS, Math.floor(contextSize / 2)),
  noThink: true,
  idSlot: LLAMA_SLOT,
  cachePrompt: true,
  verbose,
})
