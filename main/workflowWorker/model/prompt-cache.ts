import { createHash } from 'node:crypto'
import {
  conversationSnapshotName,
  prefixSnapshotName,
  removeSnapshots,
  restoreAgentSlot,
  restoreSnapshot,
  saveSnapshot,
  snapshotExists,
  takePrefixRestoreTurn,
} from '#main/model-client'
import { createLogger } from '#main/node'
import { messageOf, unlessAborted } from '#shared/lib'
import type { LlamaEndpoint } from '#shared/models'
import { contentToText } from '#shared/text-tasks'
import { isDynamicMessage, type OpenAIChatMessage } from './chat-messages.ts'
import type { OpenAITool } from './tool-definitions.ts'

const logger = createLogger('[LlamaServerChatProvider]')

/** What a conversation has to hold beyond the shortest one, in tokens, to be worth a file. */
const LEAST_SAVED_TOKENS = 2000
const IDLE_MS = 3000

/** What every request of the assistant begins with. */
export interface PromptPrefix {
  readonly system: readonly OpenAIChatMessage[]
  readonly tools: readonly OpenAITool[]
}

/** Null without tools or instructions: such a request has nothing in common with the next one. */
export const prefixOf = (
  messages: readonly OpenAIChatMessage[],
  tools: readonly OpenAITool[],
): PromptPrefix | null => {
  const end = messages.findIndex(({ role }) => role !== 'system')
  const system = messages.slice(0, end < 0 ? undefined : end).filter((message) => !isDynamicMessage(message))
  return tools.length > 0 && system.length > 0 ? { system, tools } : null
}

const hashOf = (value: unknown): string =>
  createHash('sha1').update(JSON.stringify(value)).digest('hex').slice(0, 8)

/** For the log: tells which part of a request the server had to read anew, without telling what it says. */
export const describePrefix = (
  prefix: PromptPrefix | null,
  messages: readonly OpenAIChatMessage[],
): string => {
  const dynamic = messages.filter(isDynamicMessage).map(({ content }) => content)
  const tools = prefix?.tools ?? null
  return [
    `stable=${hashOf(prefix?.system ?? null)}`,
    `tools=${hashOf(tools)}(${tools?.length ?? 0})`,
    `dynamic=${dynamic.length > 0 ? hashOf(dynamic) : 'none'}`,
  ].join(' ')
}

interface WarmUp {
  readonly key: string
  readonly abort: AbortController
  readonly done: Promise<void>
}

/** Sends a request that only has the server read this beginning. */
type ReadPrefix = (prefix: PromptPrefix, signal: AbortSignal) => Promise<void>

/** Keeps what the server has read, so that it needn't read it again. */
export class PromptCache {
  readonly #getEndpoint: () => LlamaEndpoint
  readonly #readPrefix: ReadPrefix
  #prefix: PromptPrefix | null = null
  #warmUp: WarmUp | null = null
  #conversation: string | null = null
  /** The conversation that was open when the person deleted some. It may be one of them, and is never put aside again. */
  #deleted: string | null = null
  #isRestorePending = false
  #idleTimer: NodeJS.Timeout | undefined
  #saving: Promise<void> = Promise.resolve()

  constructor(getEndpoint: () => LlamaEndpoint, readPrefix: ReadPrefix) {
    this.#getEndpoint = getEndpoint
    this.#readPrefix = readPrefix
  }

  /** Has the server read the beginning of the next request before somebody asks for anything. */
  warm(prefix = this.#prefix): void {
    if (!prefix) return
    this.#prefix = prefix
    this.#warmUp?.abort.abort()
    const abort = new AbortController()
    const startedAt = Date.now()
    const done = this.#read(prefix, abort.signal).then(
      () => logger.info(`Prompt prefix warmed in ${Date.now() - startedAt}ms`),
      (error: unknown) => {
        // What the server says may quote the instructions.
        const [problem] = messageOf(error).split(':', 1)
        if (!abort.signal.aborted) logger.warn('Prompt prefix warm-up failed (non-fatal):', problem)
      },
    )
    const warmUp = { key: JSON.stringify(prefix), abort, done }
    this.#warmUp = warmUp
    void done.then(() => {
      if (this.#warmUp === warmUp) this.#warmUp = null
    })
  }

  stopWarming(): void {
    this.#warmUp?.abort.abort()
  }

  /** The next request goes on with a conversation of an earlier day, which may still lie in a file. */
  restoreConversationOnNextRequest(): void {
    this.#isRestorePending = true
  }

  /** Gets everything for a request that is about to be sent. */
  async prepare(
    prefix: PromptPrefix | null,
    messages: readonly OpenAIChatMessage[],
    signal: AbortSignal,
  ): Promise<void> {
    clearTimeout(this.#idleTimer)
    const warmUp = this.#warmUp
    if (warmUp && prefix && warmUp.key === JSON.stringify(prefix)) await unlessAborted(signal, warmUp.done)
    else warmUp?.abort.abort()
    if (prefix) this.#prefix = prefix
    const endpoint = this.#getEndpoint()
    const request = messages.find(({ role }) => role === 'user')
    const name = conversationSnapshotName(endpoint, contentToText(request?.content))
    this.#conversation = name === this.#deleted ? null : name
    if (!this.#isRestorePending) return
    this.#isRestorePending = false
    if (!name || !snapshotExists(endpoint, name)) return
    const startedAt = Date.now()
    const isRestored = await restoreSnapshot(endpoint, name, signal)
    const outcome = isRestored ? 'restored' : 'rejected by the server'
    logger.info(`Conversation snapshot ${outcome} in ${Date.now() - startedAt}ms`)
  }

  /**
   * Keeps a long conversation for another day, unless another request comes first. `tokens` is how much of it
   * isn't what every conversation begins with.
   */
  saveConversationWhenIdle(tokens: number): void {
    clearTimeout(this.#idleTimer)
    const name = this.#conversation
    if (!name || tokens < LEAST_SAVED_TOKENS) return
    this.#idleTimer = setTimeout(() => {
      this.#saving = this.#saveConversation(name)
    }, IDLE_MS).unref()
  }

  /** The person has deleted conversations, and this one may be among them: no file of any may stay. */
  async forgetConversations(): Promise<void> {
    clearTimeout(this.#idleTimer)
    this.#deleted = this.#conversation ?? this.#deleted
    this.#conversation = null
    await this.#saving
    const { slotSaveDir } = this.#getEndpoint()
    if (slotSaveDir) await removeSnapshots(slotSaveDir, 'conversations')
  }

  async #saveConversation(name: string): Promise<void> {
    const startedAt = Date.now()
    const endpoint = this.#getEndpoint()
    // The last thing that the model wrote may have been a text of its own.
    await restoreAgentSlot(endpoint)
    if (await saveSnapshot(endpoint, name))
      logger.info(`Saved the conversation snapshot in ${Date.now() - startedAt}ms`)
  }

  async #read(prefix: PromptPrefix, signal: AbortSignal): Promise<void> {
    const endpoint = this.#getEndpoint()
    const name = prefixSnapshotName(endpoint, JSON.stringify(prefix))
    const isSaved = name !== null && snapshotExists(endpoint, name)
    if (isSaved && takePrefixRestoreTurn(endpoint)) {
      const startedAt = Date.now()
      const outcome = (await restoreSnapshot(endpoint, name, signal)) ? 'restored' : 'rejected by the server'
      logger.info(`Prefix snapshot ${outcome} in ${Date.now() - startedAt}ms`)
    }
    await this.#readPrefix(prefix, signal)
    if (name === null || isSaved || signal.aborted) return
    const startedAt = Date.now()
    if (await saveSnapshot(endpoint, name))
      logger.info(`Saved the prefix snapshot in ${Date.now() - startedAt}ms`)
  }
}
