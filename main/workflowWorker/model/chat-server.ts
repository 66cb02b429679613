import { markServerUsed, postToServer, refusalOf, restoreAgentSlot } from '#main/model-client'
import { createLogger } from '#main/node'
import { LLAMA_SLOT, type LlamaEndpoint, MAX_NEW_TOKENS } from '#shared/models'
import type { OpenAIChatMessage } from './chat-messages.ts'
import { describePrefix, PromptCache, type PromptPrefix, prefixOf } from './prompt-cache.ts'
import { isUnusedTokenRejection, type ServerToolCall } from './tool-calls.ts'
import type { OpenAITool } from './tool-definitions.ts'
import { type ServerReport, TurnMetrics } from './turn-metrics.ts'
import { watchServer } from './watch-server.ts'

const logger = createLogger('[LlamaServerChatProvider]')

/** For an answer that didn't fit into what most of them need, with the thoughts before it. */
export const LONG_ANSWER_TOKENS = 2 * MAX_NEW_TOKENS

export interface Sampling {
  readonly maxTokens: number
  readonly temperature?: number
  readonly topK?: number
  readonly topP?: number
  readonly repeatPenalty?: number
}

export interface ChatTurn {
  readonly messages: readonly OpenAIChatMessage[]
  readonly tools: readonly OpenAITool[]
  readonly sampling: Sampling
  readonly thinkingBudgetTokens: number
  /** The model has to call a tool. It is only a wish: some answer without. */
  readonly isToolForced: boolean
  /** The answer is JSON that fits this schema. The model can call no tool then. */
  readonly answerSchema?: Readonly<Record<string, unknown>> | undefined
  readonly signal?: AbortSignal
}

interface ServerAnswer extends ServerReport {
  readonly choices?: readonly {
    readonly finish_reason?: string
    readonly message?: {
      readonly content?: unknown
      readonly reasoning_content?: unknown
      readonly tool_calls?: unknown
    }
  }[]
}

export interface ChatAnswer {
  readonly content: string
  readonly reasoning: string
  readonly toolCalls: readonly ServerToolCall[]
  /** There was no room for the rest of it. */
  readonly isCut: boolean
}

const isSchemaRefusal = (error: unknown): boolean =>
  error instanceof Error && /^llama-server responded 400:.*schema/is.test(error.message)

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** The running `llama-server`, as the assistant talks to it: one turn after the other, in its one slot. */
export class ChatServer {
  #endpoint: LlamaEndpoint
  readonly metrics = new TurnMetrics()
  readonly cache: PromptCache
  readonly #inFlight = new Set<AbortController>()
  readonly #lookMs: number | undefined

  /** `lookMs` tells how often it is looked after while it works. */
  constructor(endpoint: LlamaEndpoint, lookMs?: number) {
    this.#endpoint = endpoint
    this.#lookMs = lookMs
    this.cache = new PromptCache(
      () => this.#endpoint,
      (prefix, signal) => this.#readPrefix(prefix, signal),
    )
  }

  /** Holds from the next request on. */
  setEndpoint(endpoint: LlamaEndpoint): void {
    this.#endpoint = endpoint
  }

  /** Ends every request at once. */
  stop(): void {
    for (const abort of this.#inFlight) abort.abort()
    this.cache.stopWarming()
  }

  async ask(turn: ChatTurn): Promise<ChatAnswer> {
    const { messages, tools, sampling, thinkingBudgetTokens, isToolForced, answerSchema } = turn
    const abort = new AbortController()
    this.#inFlight.add(abort)
    const signal = AbortSignal.any([abort.signal, ...(turn.signal ? [turn.signal] : [])])
    const stopWatching = watchServer(this.#endpoint, signal, (error) => abort.abort(error), this.#lookMs)
    try {
      const prefix = prefixOf(messages, tools)
      await this.cache.prepare(prefix, messages, signal)
      await restoreAgentSlot(this.#endpoint, signal)
      signal.throwIfAborted()
      markServerUsed(this.#endpoint)
      const about = `${messages.length} messages, max ${sampling.maxTokens} new tokens`
      logger.info(`request start: ${about} — ${describePrefix(prefix, messages)}`)
      const body = {
        ...buildBody(messages, sampling),
        thinking_budget_tokens: thinkingBudgetTokens,
        ...(tools.length > 0 && { tools }),
        tool_choice: isToolForced && tools.length > 0 ? 'required' : 'auto',
      }
      const { choices, ...report } = await (answerSchema
        ? this.#postHeldToSchema(body, answerSchema, signal)
        : this.#postAgentChat(body, signal))
      logReport(report)
      this.metrics.note(report)
      const { message = {}, finish_reason: end } = choices?.[0] ?? {}
      return {
        content: textOf(message.content),
        reasoning: textOf(message.reasoning_content),
        toolCalls: Array.isArray(message.tool_calls) ? message.tool_calls : [],
        isCut: end === 'length',
      }
    } finally {
      stopWatching()
      this.#inFlight.delete(abort)
    }
  }

  /** The server doesn't understand every schema. The model has read it in its instructions, too. */
  async #postHeldToSchema(
    body: object,
    schema: Readonly<Record<string, unknown>>,
    signal: AbortSignal,
  ): Promise<ServerAnswer> {
    // It ignores "json_object" for most models, and a schema without this frame.
    const response_format = { type: 'json_schema', json_schema: { name: 'answer', schema } }
    try {
      return await this.#postAgentChat({ ...body, response_format }, signal)
    } catch (error) {
      if (signal.aborted || !isSchemaRefusal(error)) throw error
      logger.warn('the server can’t hold the model to this schema')
      return this.#postAgentChat(body, signal)
    }
  }

  /**
   * What a model wrote that its own server doesn't understand is asked for once more. It may have been a call that
   * was too long, so there is more room then.
   */
  async #postAgentChat(body: object, signal: AbortSignal): Promise<ServerAnswer> {
    try {
      return await this.#postChat(body, signal)
    } catch (error) {
      if (signal.aborted || !isUnusedTokenRejection(error)) throw error
      logger.warn('retrying once: the server refused what the model wrote')
      return this.#postChat(
        { ...body, max_tokens: LONG_ANSWER_TOKENS, n_predict: LONG_ANSWER_TOKENS },
        signal,
      )
    }
  }

  async #postChat(body: object, signal: AbortSignal): Promise<ServerAnswer> {
    const response = await postToServer(this.#endpoint, '/v1/chat/completions', body, signal)
    if (!response.ok) throw await refusalOf(response)
    return (await response.json()) as ServerAnswer
  }

  async #readPrefix({ system, tools }: PromptPrefix, signal: AbortSignal): Promise<void> {
    const messages = [...system, { role: 'user', content: 'ok' } as const]
    const body = { ...buildBody(messages, { maxTokens: 1, temperature: 0 }), tools, tool_choice: 'auto' }
    const { usage } = await this.#postChat(body, signal)
    this.metrics.noteLength(usage?.prompt_tokens ?? 0)
  }
}

const buildBody = (
  messages: readonly OpenAIChatMessage[],
  { maxTokens, temperature, topK, topP, repeatPenalty }: Sampling,
): object => ({
  messages,
  stream: false,
  id_slot: LLAMA_SLOT,
  cache_prompt: true,
  max_tokens: maxTokens,
  n_predict: maxTokens,
  chat_template_kwargs: { enable_thinking: true },
  ...(temperature !== undefined && { temperature }),
  ...(topK !== undefined && { top_k: topK }),
  ...(topP !== undefined && { top_p: topP }),
  ...(repeatPenalty !== undefined && { repeat_penalty: repeatPenalty }),
})

const logReport = ({ usage = {}, timings = {} }: ServerReport): void => {
  const { prompt_tokens: prompt = '?', completion_tokens: completion = 0 } = usage
  const { prompt_n: read = '?', cache_n: cached = 0, prompt_ms = 0, predicted_ms = 0, predicted_n } = timings
  logger.info(
    `request done: prompt=${prompt}tok (prefilled=${read}, cached=${cached}) prefill=${Math.round(prompt_ms)}ms ` +
      `gen=${Math.round(predicted_ms)}ms out=${predicted_n ?? completion}tok`,
  )
}
