import type { LlamaEndpoint } from '#shared/models'
import type { ChatMessage } from '#shared/text-tasks'

export interface GenerationClientConfig {
  readonly endpoint: LlamaEndpoint
  readonly modelPath?: string
  /** What the server holds, in tokens. */
  readonly contextSize?: number
  /** The most that one request writes, in tokens. */
  readonly maxTokens?: number
  /** Models don't think before they write, unless a request asks for it. */
  readonly noThink?: boolean
  readonly idSlot?: number
  /** What the server has read for the last request needn't be read again. */
  readonly cachePrompt?: boolean
  /** The assistant's conversation is put aside first, so that it can go on where it was. */
  readonly preserveAgentSlot?: boolean
  readonly verbose?: boolean
  readonly temperature?: number
  /** The least time that the server has to say something. */
  readonly firstTokenTimeoutMs?: number
}

export interface GenerationCallbacks {
  readonly onToken?: (text: string) => void
  readonly onReasoningToken?: (text: string) => void
  readonly onComplete?: (text: string) => void
  readonly onError?: (message: string) => void
}

export interface GenerationRequest {
  /** Sent as they are; `systemPrompt` and `prompt` then count for nothing. */
  readonly messages?: readonly ChatMessage[]
  readonly systemPrompt?: string
  readonly prompt?: string
  readonly genConfig?: { readonly maxNewTokens?: number; readonly temperature?: number }
  readonly enableThinking?: boolean
  readonly callbacks: GenerationCallbacks
}

/** What the server tells of a request. */
export interface GenerationStats {
  readonly promptTokens: number
  /** Those that it had to read. */
  readonly prefilledTokens: number
  readonly cachedTokens: number
  readonly prefillMs: number
  readonly genMs: number
  readonly generatedTokens: number
}

export interface GenerationResult {
  readonly text: string
  readonly reasoning: string
  readonly tokenCount: number
  readonly timeMs: number
  readonly stats?: GenerationStats
  /** The server was lost in the middle of the text: what it failed with. */
  readonly interruption?: string
}

/** Has a model write, one request at a time. */
export interface GenerationClient {
  generate(request: GenerationRequest): Promise<GenerationResult>
  getContextLength(): number
  getMaxOutputTokens(): number | null
  countTokens?(text: string): Promise<number>
}
