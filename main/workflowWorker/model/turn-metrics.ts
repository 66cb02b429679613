/** What the server tells of a request that it has answered. */
export interface ServerReport {
  readonly usage?: { readonly prompt_tokens?: number; readonly completion_tokens?: number }
  readonly timings?: {
    readonly cache_n?: number
    readonly prompt_n?: number
    readonly prompt_ms?: number
    readonly predicted_n?: number
    readonly predicted_ms?: number
  }
}

const none = {
  totalTokens: 0,
  inputTokens: 0,
  /** Until the first word of the first answer. */
  ttft_ms: 0,
  genMs: 0,
  lastPromptTokens: 0,
  lastCompletionTokens: 0,
}

/** Counts what the assistant's model has read and written in a run. */
export class TurnMetrics {
  #counts = none
  /** Of all conversations since the worker started: what each of them begins with. */
  #shortestPromptTokens = 0

  get counts(): typeof none {
    return this.#counts
  }

  /** How much of the last conversation isn't what every conversation begins with. */
  get tokensBeyondShortest(): number {
    const { lastPromptTokens, lastCompletionTokens } = this.#counts
    return lastPromptTokens > 0 ? lastPromptTokens + lastCompletionTokens - this.#shortestPromptTokens : 0
  }

  reset(): void {
    this.#counts = none
  }

  note({ usage = {}, timings = {} }: ServerReport): void {
    const { prompt_tokens: promptTokens = 0, completion_tokens: completionTokens = 0 } = usage
    const before = this.#counts
    const written = timings.predicted_n ?? completionTokens
    this.#counts = {
      totalTokens: before.totalTokens + written,
      inputTokens: before.inputTokens + (timings.prompt_n ?? promptTokens),
      genMs: before.genMs + (timings.predicted_ms ?? 0),
      ttft_ms: before.ttft_ms || (timings.prompt_ms ?? 0),
      lastPromptTokens: promptTokens || before.lastPromptTokens,
      lastCompletionTokens: promptTokens ? (usage.completion_tokens ?? written) : before.lastCompletionTokens,
    }
    this.noteLength(promptTokens)
  }

  /** What was written beside the conversation. */
  noteText({
    totalTokens,
    inputTokens,
    genMs,
  }: Pick<typeof none, 'totalTokens' | 'inputTokens' | 'genMs'>): void {
    const before = this.#counts
    this.#counts = {
      ...before,
      totalTokens: before.totalTokens + totalTokens,
      inputTokens: before.inputTokens + inputTokens,
      genMs: before.genMs + genMs,
    }
  }

  /** Of a request; the shortest one is little more than what all of them begin with. */
  noteLength(promptTokens: number): void {
    if (promptTokens > 0 && (this.#shortestPromptTokens === 0 || promptTokens < this.#shortestPromptTokens))
      this.#shortestPromptTokens = promptTokens
  }
}
