import { createLogger } from '#main/node'
import { messageOf } from '#shared/lib'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import { type ChatMessage, withoutControlMarks } from '#shared/text-tasks'
import { type CompletionEvent, readCompletionEvents } from './completion-events.ts'
import { firstTokenLimitMs } from './first-token-limit.ts'
import type {
  GenerationClient,
  GenerationClientConfig,
  GenerationRequest,
  GenerationResult,
  GenerationStats,
} from './records.ts'
import { cachedPercent } from './request-log.ts'
import { postToServer, refusalOf } from './requests.ts'
import { parkAgentSlot } from './slot-cache.ts'
import { watchSilence } from './watch-silence.ts'

const TAG = '[LlamaServerProvider]'
const logger = createLogger(TAG)

const DEFAULT_CONTEXT = 4096
const sampling = {
  temperature: 0.8,
  top_k: 40,
  top_p: 0.95,
  min_p: 0.05,
  repeat_penalty: 1.1,
  repeat_last_n: 64,
  seed: -1,
}

const messagesOf = ({ messages, systemPrompt, prompt = '' }: GenerationRequest): readonly ChatMessage[] =>
  messages ?? [
    ...(systemPrompt ? [{ role: 'system', content: systemPrompt } as const] : []),
    { role: 'user', content: withoutControlMarks(prompt) },
  ]

/** What has been used since the counters were last cleared. */
export interface GenerationMetrics {
  readonly totalTokens: number
  readonly inputTokens: number
  readonly genMs: number
  /** Of the latest request that wrote anything. */
  readonly ttft_ms: number
}

const noMetrics: GenerationMetrics = { totalTokens: 0, inputTokens: 0, genMs: 0, ttft_ms: 0 }

/** Has the running `llama-server` write texts. It remembers nothing of earlier requests. */
export class LlamaServerProvider implements GenerationClient {
  #config: GenerationClientConfig
  #metrics = noMetrics
  /** Of the request in flight. */
  #abort: AbortController | null = null

  constructor(config: GenerationClientConfig) {
    this.#config = config
  }

  /** Holds from the next request on. */
  setConfig(config: GenerationClientConfig): void {
    this.#config = config
  }

  /** Fails when nobody has said where the server is. */
  initialize(): void {
    if (!this.#config.endpoint?.port) throw new Error(`${TAG} No llama-server endpoint provided.`)
  }

  getProviderName(): string {
    return 'LlamaServer'
  }
  getContextLength(): number {
    return this.#config.contextSize ?? DEFAULT_CONTEXT
  }
  getMaxOutputTokens(): number | null {
    return this.#config.maxTokens ?? null
  }

  get metrics(): GenerationMetrics {
    return this.#metrics
  }
  resetTokens(): void {
    this.#metrics = noMetrics
  }

  /** Estimates when the server doesn't answer. */
  async countTokens(text: string): Promise<number> {
    try {
      const response = await postToServer(this.#config.endpoint, '/tokenize', {
        content: text,
        add_special: false,
      })
      if (!response.ok) throw new Error(`tokenize responded ${response.status}`)
      const { tokens } = (await response.json()) as { tokens?: unknown }
      if (!Array.isArray(tokens)) throw new Error('tokenize returned no tokens array')
      return tokens.length
    } catch (error) {
      logger.warn(`/tokenize failed (${messageOf(error)}); falling back to char estimate`)
      return Math.ceil(text.length / AVG_CHARS_PER_TOKEN)
    }
  }

  /**
   * Has the server write, and tells of every piece at once. Whoever stops it gets what there is. So does whoever
   * loses the server in the middle of the text; the result then says why it ends there.
   */
  async generate(request: GenerationRequest): Promise<GenerationResult> {
    this.initialize()
    const { callbacks } = request
    const messages = messagesOf(request)
    const abort = new AbortController()
    this.#abort = abort

    const startedAt = Date.now()
    let silence: string | undefined
    const watch = watchSilence(firstTokenLimitMs(messages, this.#config.firstTokenTimeoutMs), (problem) => {
      silence = problem
      abort.abort()
    })

    let text = ''
    let reasoning = ''
    let tokenCount = 0
    let stats: GenerationStats | undefined
    let interruption: string | undefined
    const noteToken = () => {
      watch.hear()
      if (!text && !reasoning) this.#metrics = { ...this.#metrics, ttft_ms: Date.now() - startedAt }
    }

    try {
      for await (const event of this.#answerTo(request, messages, abort.signal)) {
        if (abort.signal.aborted) break
        const { reasoning_content: thought, content } = event.choices?.[0]?.delta ?? {}
        if (thought) {
          noteToken()
          reasoning += thought
          callbacks.onReasoningToken?.(thought)
        }
        if (content && !abort.signal.aborted) {
          noteToken()
          text += content
          tokenCount++
          callbacks.onToken?.(content)
        }
        if (event.usage) stats = this.#noteUsage(event)
      }
    } catch (error) {
      if (silence !== undefined || !abort.signal.aborted) {
        const message = silence ?? messageOf(error, 'Generation error')
        logger.warn('Generation error:', message)
        if (!text) {
          callbacks.onError?.(message)
          throw silence === undefined ? error : new Error(silence)
        }
        interruption = message
      }
    } finally {
      watch.end()
      if (this.#abort === abort) this.#abort = null
    }

    callbacks.onComplete?.(text)
    const timeMs = Date.now() - startedAt
    if (!abort.signal.aborted && interruption === undefined) this.#logDone(timeMs, stats)
    return {
      text,
      reasoning,
      tokenCount,
      timeMs,
      ...(stats && { stats }),
      ...(interruption !== undefined && { interruption }),
    }
  }

  /** Ends the request in flight; it gives what has been written so far. */
  stop(): void {
    this.#abort?.abort()
  }

  clearResources(): true {
    this.stop()
    return true
  }

  async *#answerTo(
    { genConfig, enableThinking }: GenerationRequest,
    messages: readonly ChatMessage[],
    signal: AbortSignal,
  ): AsyncGenerator<CompletionEvent, void> {
    const { maxTokens, temperature, noThink, idSlot, cachePrompt = false } = this.#config
    const { maxNewTokens = 0 } = genConfig ?? {}
    const cap = maxNewTokens > 0 ? maxNewTokens : (maxTokens ?? 0)
    const wantedTemperature = genConfig?.temperature ?? temperature
    if (this.#config.preserveAgentSlot) await parkAgentSlot(this.#config.endpoint)
    const response = await postToServer(
      this.#config.endpoint,
      '/v1/chat/completions',
      {
        messages,
        stream: true,
        stream_options: { include_usage: true },
        cache_prompt: cachePrompt,
        ...sampling,
        ...(idSlot !== undefined && { id_slot: idSlot }),
        ...(wantedTemperature !== undefined && { temperature: wantedTemperature }),
        ...(cap > 0 && { max_tokens: cap, n_predict: cap }),
        ...((enableThinking || noThink) && {
          chat_template_kwargs: { enable_thinking: enableThinking === true },
        }),
      },
      signal,
    )
    if (!response.ok || !response.body) throw await refusalOf(response)
    for await (const event of readCompletionEvents(response.body)) {
      const { error } = event
      if (error) throw new Error(`llama-server responded ${error.code ?? 500}: ${error.message ?? ''}`)
      yield event
    }
  }

  #noteUsage({ usage, timings = {} }: CompletionEvent): GenerationStats {
    const promptTokens = usage?.prompt_tokens ?? 0
    const prefilledTokens = timings.prompt_n ?? promptTokens
    const generatedTokens = timings.predicted_n ?? usage?.completion_tokens ?? 0
    const { totalTokens, inputTokens, genMs } = this.#metrics
    this.#metrics = {
      ...this.#metrics,
      totalTokens: totalTokens + generatedTokens,
      inputTokens: inputTokens + prefilledTokens,
      genMs: genMs + (timings.predicted_ms ?? 0),
    }
    return {
      promptTokens,
      prefilledTokens,
      cachedTokens: Math.max(0, promptTokens - prefilledTokens),
      prefillMs: Math.round(timings.prompt_ms ?? 0),
      genMs: Math.round(timings.predicted_ms ?? 0),
      generatedTokens,
    }
  }

  #logDone(timeMs: number, stats: GenerationStats | undefined): void {
    if (!stats) {
      logger.info(`request done in ${timeMs}ms (no server timings reported)`)
      return
    }
    const { promptTokens, prefilledTokens, cachedTokens, prefillMs, genMs, generatedTokens } = stats
    logger.info(
      `request done: wall=${timeMs}ms ttft=${this.#metrics.ttft_ms}ms prompt=${promptTokens}tok ` +
        `(prefilled=${prefilledTokens}, cached=${cachedTokens} ~${cachedPercent(stats)}%) ` +
        `prefill=${prefillMs}ms gen=${genMs}ms out=${generatedTokens}tok`,
    )
  }
}
