import { firstCharacters } from '#shared/lib'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import type { TextTaskType } from '#shared/text-tasks'
import { breaksBetween, chunkByParagraphs, forceChunkByCharLimit } from './split-text.ts'

/** Left free for what the model's template puts around a prompt, in tokens. */
export const FORMATTING_TOKEN_OVERHEAD = 50
/** How often a chunk that is too long is split again. */
export const MAX_RESPLIT_DEPTH = 3

const LEAST_CHARACTERS = 100
const LEAST_RESPLIT_SIZE = 256
/** A chunk may have more tokens for its length than the whole text. */
const RESPLIT_MARGIN = 0.9

/** How a text goes to the model. */
export interface TokenLimitResult {
  /** The text, or its beginning when it is cut short. */
  readonly prompt: string
  readonly systemPrompt?: string
  readonly requiresMultiStep: boolean
  readonly chunks?: readonly string[]
  /** The line breaks behind each chunk but the last. */
  readonly breaks?: readonly string[]
  readonly strategy: 'direct' | 'truncate' | 'chunk'
}

type CountTokens = (text: string) => Promise<number>

interface TokenLimitOptions {
  readonly maxInputTokens?: number
  /** Exact; without it tokens are estimated. */
  readonly countTokens?: CountTokens
}

/** How much of the room a chunk takes: some tasks write about as much as they read. */
const chunkShares: Readonly<Record<TextTaskType, number>> = {
  generate: 1,
  summarize: 1,
  rewrite: 0.5,
  translate: 0.5,
}

/** Decides whether a text goes to the model whole, cut short, or in chunks. */
export class TokenLimitStrategy {
  /** The density of the text that is planned now. */
  #charsPerToken = AVG_CHARS_PER_TOKEN

  estimateTokenCount(text: string): number {
    return Math.ceil(text.length / this.#charsPerToken)
  }

  /** The context is what the model holds, in tokens. Unless told otherwise, half of it is for the input. */
  async handleTokenLimit(
    prompt: string,
    systemPrompt: string | undefined,
    contextTokens: number,
    task: TextTaskType,
    { maxInputTokens, countTokens }: TokenLimitOptions = {},
  ): Promise<TokenLimitResult> {
    this.#charsPerToken = AVG_CHARS_PER_TOKEN
    let systemTokens = this.estimateTokenCount(systemPrompt ?? '')
    if (countTokens) {
      const promptTokens = prompt ? await countTokens(prompt) : 0
      systemTokens = systemPrompt ? await countTokens(systemPrompt) : 0
      if (promptTokens > 0) this.#charsPerToken = Math.max(1, prompt.length / promptTokens)
    }
    const limit = maxInputTokens ? maxInputTokens - FORMATTING_TOKEN_OVERHEAD : Math.floor(contextTokens / 2)
    const room = limit - systemTokens

    const share = chunkShares[task]
    const size = Math.floor(room * share * this.#charsPerToken)
    // Instructions that leave no room for the text leave none for its chunks either.
    const chunks = size > 0 ? chunkByParagraphs(prompt, size) : []
    if (chunks.length <= 1) return this.#truncatePrompt(prompt, systemPrompt, room)
    const held = countTokens
      ? await enforceChunkTokenBudget(chunks, Math.floor(room * share), countTokens)
      : chunks
    return {
      prompt,
      systemPrompt,
      requiresMultiStep: true,
      strategy: 'chunk',
      chunks: held,
      breaks: breaksBetween(prompt, held),
    }
  }

  #truncatePrompt(prompt: string, systemPrompt: string | undefined, room: number): TokenLimitResult {
    const most = Math.max(LEAST_CHARACTERS, Math.floor(room * this.#charsPerToken))
    const isCut = prompt.length > most
    return {
      prompt: isCut ? `${firstCharacters(prompt, most)}\n\n[Content truncated due to length]` : prompt,
      systemPrompt,
      requiresMultiStep: false,
      strategy: isCut ? 'truncate' : 'direct',
    }
  }
}

const enforceChunkTokenBudget = async (
  chunks: readonly string[],
  budget: number,
  countTokens: CountTokens,
  depth = 0,
): Promise<string[]> => {
  const kept: string[] = []
  for (const chunk of chunks) {
    const tokens = await countTokens(chunk)
    if (tokens <= budget || depth >= MAX_RESPLIT_DEPTH) {
      kept.push(chunk)
      continue
    }
    const charsPerToken = Math.max(1, chunk.length / tokens)
    const size = Math.max(LEAST_RESPLIT_SIZE, Math.floor(budget * charsPerToken * RESPLIT_MARGIN))
    const paragraphs = chunkByParagraphs(chunk, size)
    const pieces = paragraphs.length > 1 ? paragraphs : forceChunkByCharLimit(chunk, size)
    kept.push(...(await enforceChunkTokenBudget(pieces, budget, countTokens, depth + 1)))
  }
  return kept
}
