import type { BaseMessage } from '@langchain/core/messages'
import { createLogger } from '#main/node'
import { timeLimit } from '#shared/lib'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import type { ChatServer } from '../model/index.ts'
import type { WorkflowEndpointUpdate } from '../protocol.ts'
import type { Tool } from '../tools/index.ts'
import { isContextLimitError } from './execution-errors.ts'
import { type HistoryTrimming, sizeOf } from './history-trimming.ts'
import type { HostLink } from './host-link.ts'

const logger = createLogger('[PlanTracking]')

/** Kept free beside the model's thoughts and its answer, in tokens. */
const OUTPUT_MARGIN = 256
const CONTEXT_EXPANSION_TIMEOUT_MS = 180_000
/** Of what was too long, so much is sent again. */
const RETRIED_SHARE = 0.6

interface WindowOptions {
  readonly requestId: string
  readonly server: ChatServer
  readonly host: HostLink
  readonly trimming: HistoryTrimming
  readonly tools: readonly Tool[]
  /** What the model may write in one turn, with its thoughts, in tokens. */
  readonly outputTokens: number
  /** Instructions and tools, which every request carries, in characters. */
  readonly fixedCharacters: number
  readonly getContextTokens: () => number
  /** The server could hold more than it does now. */
  readonly mayExpand: boolean
  readonly changeEndpoint: (endpoint: WorkflowEndpointUpdate) => void
}

/** Sees to it that a growing conversation still fits into what the model server holds. */
export class ContextWindow {
  readonly #options: WindowOptions
  #mayExpand: boolean
  /** Of the last request; languages differ in it. */
  #charactersPerToken = AVG_CHARS_PER_TOKEN

  constructor(options: WindowOptions) {
    this.#options = options
    this.#mayExpand = options.mayExpand
  }

  /** Sends what fits. One that the server finds too long all the same is sent once more, shorter. */
  async ask<Answer>(
    messages: readonly BaseMessage[],
    signal: AbortSignal,
    send: (messages: readonly BaseMessage[]) => Promise<Answer>,
  ): Promise<Answer> {
    const { trimming, tools } = this.#options
    if (sizeOf(messages) > this.#budget && !trimming.isTrimmed) await this.#expand(signal)
    const fitting = trimming.fit(messages, this.#budget, tools)
    try {
      return await this.#send(fitting, send)
    } catch (error) {
      if (signal.aborted || !isContextLimitError(error)) throw error
      const isLarger = await this.#expand(signal)
      const budget = isLarger ? this.#budget : sizeOf(fitting) * RETRIED_SHARE
      return this.#send(trimming.fit(messages, budget, tools, !isLarger), send)
    }
  }

  /** In characters. */
  get #budget(): number {
    const { outputTokens, fixedCharacters, getContextTokens } = this.#options
    const context = getContextTokens()
    const reserve = Math.min(outputTokens + OUTPUT_MARGIN, Math.floor(context / 2))
    return Math.max(0, (context - reserve) * this.#charactersPerToken - fixedCharacters)
  }

  async #send<Answer>(
    messages: readonly BaseMessage[],
    send: (messages: readonly BaseMessage[]) => Promise<Answer>,
  ): Promise<Answer> {
    const { server, host, requestId, trimming, fixedCharacters, getContextTokens } = this.#options
    const answer = await send(messages)
    const { lastPromptTokens, lastCompletionTokens } = server.metrics.counts
    const budgetTokens = getContextTokens()
    if (lastPromptTokens === 0) return answer
    const measured = (fixedCharacters + sizeOf(messages)) / lastPromptTokens
    this.#charactersPerToken = Math.min(AVG_CHARS_PER_TOKEN, Math.max(1, measured))
    const usedTokens = lastPromptTokens + lastCompletionTokens
    host.tell({
      type: 'context-usage',
      usage: {
        requestId,
        usedTokens,
        budgetTokens,
        fraction: Math.min(1, usedTokens / budgetTokens),
        trimmed: trimming.isTrimmed,
        timestamp: Date.now(),
      },
    })
    return answer
  }

  /** At most once in a run: the server has to read everything anew. */
  async #expand(signal: AbortSignal): Promise<boolean> {
    if (!this.#mayExpand) return false
    this.#mayExpand = false
    const { host, requestId, changeEndpoint } = this.#options
    const limited = AbortSignal.any([signal, timeLimit(CONTEXT_EXPANSION_TIMEOUT_MS)])
    try {
      const { expanded, update } = await host.call({ signal: limited }, 'expand-context', requestId)
      if (update) changeEndpoint(update)
      logger.info(`Larger window ${expanded ? 'ready' : 'not available'} for this run`)
      return expanded
    } catch (error) {
      signal.throwIfAborted()
      logger.warn('The window can’t be made larger:', error)
      return false
    }
  }
}
