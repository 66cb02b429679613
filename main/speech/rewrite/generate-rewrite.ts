import { buildGenerationClientConfig, LlamaServerProvider } from '#main/model-client'
import type { LlamaEndpoint } from '#shared/models'
import type { ChatMessage } from '#shared/text-tasks'

/** The server may be at work for somebody else first. */
export const REWRITE_FIRST_TOKEN_TIMEOUT_MS = 10_000
export const REWRITE_STALL_TIMEOUT_MS = 5000
/** The whole dictation's: a text that comes half a minute after it was said finds nobody waiting. */
export const REWRITE_MAX_DURATION_MS = 25_000

const LOOK_MS = 500
/** Close to what was said. */
const TEMPERATURE = 0.2

export interface GenerationTask {
  readonly endpoint: LlamaEndpoint
  readonly contextSize: number
  readonly messages: readonly ChatMessage[]
  readonly maxNewTokens: number
  /** What is left for it. */
  readonly maxDurationMs: number
}

/** The model takes too long. */
export class RewriteTimeoutError extends Error {
  constructor(reason: string) {
    super(`dictation rewrite gave up: ${reason}`)
    this.name = 'RewriteTimeoutError'
  }
}

/** Has the model write, and gives up when that takes too long. Half a reply is none: it would lack words. */
export const generateRewrite = async (
  { endpoint, contextSize, messages, maxNewTokens, maxDurationMs }: GenerationTask,
  firstTokenTimeoutMs = REWRITE_FIRST_TOKEN_TIMEOUT_MS,
  stallTimeoutMs = REWRITE_STALL_TIMEOUT_MS,
): Promise<string> => {
  const client = new LlamaServerProvider(buildGenerationClientConfig(endpoint, contextSize))
  const began = performance.now()
  let tokens = 0
  let lastAt = began
  let reason: string | undefined
  const findReason = (): string | undefined => {
    const now = performance.now()
    if (tokens === 0 && now - began > firstTokenTimeoutMs)
      return `no output after ${firstTokenTimeoutMs}ms (the model may be busy with another request)`
    if (tokens > 0 && now - lastAt > stallTimeoutMs) return `output stalled after ${tokens} tokens`
    if (now - began > maxDurationMs)
      return `still generating after ${Math.round(maxDurationMs)}ms (${tokens} tokens)`
    return undefined
  }
  const watch = setInterval(() => {
    reason ??= findReason()
    if (reason !== undefined) client.stop()
  }, LOOK_MS)
  try {
    const onToken = () => {
      tokens++
      lastAt = performance.now()
    }
    const { text, interruption, stats } = await client.generate({
      messages,
      genConfig: { maxNewTokens, temperature: TEMPERATURE },
      enableThinking: false,
      callbacks: { onToken },
    })
    if (reason !== undefined) throw new RewriteTimeoutError(reason)
    if (interruption !== undefined) throw new Error(interruption)
    const isCutOff = (stats?.generatedTokens ?? tokens) >= maxNewTokens
    return isCutOff ? '' : text
  } finally {
    clearInterval(watch)
  }
}
