import { LLAMA_SLOT_CONTEXT, LLAMA_SLOT_CONTEXT_MAX, type LlamaAccelerator } from '#shared/models'
import { type InferenceMemoryPool, LLAMA_CONTEXT_STEP_TOKENS } from '../memory/index.ts'

/** Windows as the size of the memory suggests them, whatever else uses it. */

/** Of all memory, for texts. */
export const LLAMA_CONTEXT_RAM_FRACTION = 0.6
/** Of the memory that the server works in, for workflows. */
export const LLAMA_CONTEXT_WORKFLOW_MEMORY_FRACTION = 0.65

/** For a model that nobody has described: 0.15 MiB for each token, and a little more. */
const TOKENS_PER_GIB = 1000 / 0.15
/** A text and what is written from it fit into this. */
const LEAST_TEXT_CONTEXT = 4096
/** The longest text that is read at once, with the longest answer: more would lie idle. */
const MOST_TEXT_CONTEXT = 13_312

export const resolveContextTokensPerRamGb = (kbPerToken: number | null | undefined): number =>
  kbPerToken && kbPerToken > 0 ? 1024 ** 2 / kbPerToken : TOKENS_PER_GIB

const tokensIn = (mib: number, kbPerToken: number | undefined): number => {
  const tokens = (Math.max(0, mib) / 1024) * resolveContextTokensPerRamGb(kbPerToken)
  return Math.floor(tokens / LLAMA_CONTEXT_STEP_TOKENS) * LLAMA_CONTEXT_STEP_TOKENS
}

/** For texts. A processor reads so slowly that long ones are better taken in parts. */
export const resolveSlotContextSize = (
  accelerator: LlamaAccelerator,
  ramMb: number,
  modelMb: number,
  kbPerToken?: number,
): number => {
  if (!(ramMb > 0)) return LLAMA_SLOT_CONTEXT
  const most = accelerator === 'cpu' ? LLAMA_SLOT_CONTEXT : MOST_TEXT_CONTEXT
  const tokens = tokensIn(ramMb * LLAMA_CONTEXT_RAM_FRACTION - modelMb, kbPerToken)
  return Math.min(most, Math.max(LEAST_TEXT_CONTEXT, tokens))
}

/** For workflows. */
export const estimateSlotContextFromPool = (
  { totalMb }: InferenceMemoryPool,
  modelMb: number,
  kbPerToken: number | undefined,
  visionMb: number,
) => {
  const footprintBudgetMb = Math.max(0, totalMb * LLAMA_CONTEXT_WORKFLOW_MEMORY_FRACTION - visionMb)
  const kvBudgetMb = Math.max(0, footprintBudgetMb - modelMb)
  const estimatedTokens = tokensIn(kvBudgetMb, kbPerToken)
  return {
    tokens: Math.min(LLAMA_SLOT_CONTEXT_MAX, estimatedTokens),
    estimatedTokens,
    reservedMb: totalMb - footprintBudgetMb,
    footprintBudgetMb,
    kvBudgetMb,
  }
}
