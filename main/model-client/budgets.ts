import {
  AVG_CHARS_PER_TOKEN,
  ESTIMATED_INPUT_TOKEN_LIMIT,
  LLAMA_SLOT_CONTEXT,
  MAX_NEW_TOKENS,
} from '#shared/models'
import {
  type ChatContent,
  contentTextWithoutImages,
  countImageBlocks,
  IMAGE_INPUT_TOKEN_COST,
} from '#shared/text-tasks'
import type { GenerationClient } from './records.ts'

/** How much a request may carry and how much it may write, all in tokens. */

const SAFE_MAX_INPUT_TOKENS = 3072
const SUMMARIZE_OUTPUT_RESERVE = 1024
export const SUMMARIZE_MAX_INPUT_TOKENS = 8192
/** A processor reads slowly. */
export const SUMMARIZE_MAX_INPUT_TOKENS_CPU = 3072
const GENERATE_MAX_PROMPT_TOKENS = 8192
/** Kept free in every budget. */
const CONTEXT_MARGIN = 64
const LEAST_INPUT = 256
const LEAST_SUMMARY = 128

type Limits = Pick<GenerationClient, 'getContextLength' | 'getMaxOutputTokens'>

const estimateTokens = (characters: number): number => Math.ceil(characters / AVG_CHARS_PER_TOKEN)

/** A message's size in tokens, by its length. */
export const estimateContentTokens = (content: ChatContent): number =>
  estimateTokens(contentTextWithoutImages(content).length) +
  countImageBlocks(content) * IMAGE_INPUT_TOKEN_COST

/** Estimated where the client can't count. */
export const countTokens = async (
  client: Pick<GenerationClient, 'countTokens'>,
  text: string,
): Promise<number> => (await client.countTokens?.(text)) ?? estimateTokens(text.length)

/** The most that the client lets a request write. */
export const outputCap = (client: Limits, wanted: number): number => {
  const most = client.getMaxOutputTokens() ?? 0
  return most > 0 ? Math.min(wanted, most) : wanted
}

const isKnown = (context: number): boolean => Number.isFinite(context) && context > 0

const inputBudget = (client: Limits, reserve: number, most: number): number => {
  const context = client.getContextLength()
  if (!isKnown(context)) return ESTIMATED_INPUT_TOKEN_LIMIT
  return Math.min(most, Math.max(LEAST_INPUT, context - reserve - CONTEXT_MARGIN))
}

/** The input that a summary may read at once, in tokens. */
export const getSummarizeInputBudget = (client: Limits, cap = SUMMARIZE_MAX_INPUT_TOKENS): number =>
  Math.min(cap, inputBudget(client, SUMMARIZE_OUTPUT_RESERVE, cap))

/** The input that fits when a task writes about as much as it reads, in tokens. */
export const getTransformInputBudget = (client: Limits, maxNewTokens = MAX_NEW_TOKENS): number =>
  inputBudget(client, outputCap(client, maxNewTokens), SAFE_MAX_INPUT_TOKENS)

export const getGeneratePromptBudget = (client: Limits, maxNewTokens = MAX_NEW_TOKENS): number =>
  inputBudget(client, outputCap(client, maxNewTokens), GENERATE_MAX_PROMPT_TOKENS)

/** How much the model can write behind an input of this length, in characters. */
export const roomForOutput = (client: Limits, inputChars: number, systemPromptChars: number): number => {
  const context = client.getContextLength()
  return (
    (isKnown(context) ? context : LLAMA_SLOT_CONTEXT) -
    estimateTokens(inputChars) -
    estimateTokens(systemPromptChars) -
    CONTEXT_MARGIN
  )
}

export const clampSummarizeOutput = (
  client: Limits,
  inputChars: number,
  systemPromptChars: number,
  wantedTokens: number,
): number => {
  const room = roomForOutput(client, inputChars, systemPromptChars)
  return Math.max(LEAST_SUMMARY, Math.min(outputCap(client, wantedTokens), room))
}
