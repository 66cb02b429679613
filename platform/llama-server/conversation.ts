import { readFileSync, writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { endAsTold, type LoadedModel } from './load-model.ts'
import { log } from './log.ts'
import type { PracticeRule } from './practice-model.ts'
import { sharedStart, wordsOf } from './words.ts'

type Content = string | null | readonly { readonly type?: string; readonly text?: string }[]

export interface ChatRequest {
  readonly messages?: readonly { readonly role: string; readonly content?: Content }[]
  readonly stream?: boolean
  readonly stream_options?: { readonly include_usage?: boolean }
  readonly cache_prompt?: boolean
  readonly max_tokens?: number
  readonly chat_template_kwargs?: { readonly enable_thinking?: boolean }
}

export class RequestError extends Error {
  readonly status: number
  /** What the answer says beside the message. */
  readonly details: object

  constructor(status: number, message: string, details: object = { type: 'invalid_request_error' }) {
    super(message)
    this.status = status
    this.details = details
  }
}

/** Thrown where the connection is to break in the middle of an answer. */
export class BrokenOff extends Error {}

const textOf = (content: Content | undefined): string =>
  typeof content === 'string' ? content : (content ?? []).map(({ text = '' }) => text).join('\n')

/** A picture counts like so many words. */
const IMAGE_WORDS = Array<string>(256).fill('[image]')

/** What the model reads: every message with the marks around it. */
const promptOf = ({ messages = [] }: ChatRequest): string[] =>
  messages.flatMap(({ role, content }) => [
    `<${role}>`,
    ...wordsOf(textOf(content)),
    ...(Array.isArray(content) ? content.filter(({ type }) => type === 'image_url') : []).flatMap(
      () => IMAGE_WORDS,
    ),
    '</>',
  ])

type Delta = Readonly<Record<string, unknown>>
type Send = (event: object) => void

/** The server's one slot: it remembers what it has read, and answers one request after another. */
export class Conversation {
  readonly #model: LoadedModel
  #read: readonly string[] = []
  #last: Promise<unknown> = Promise.resolve()
  #count = 0

  constructor(model: LoadedModel) {
    this.#model = model
  }

  /** Sends the answer piece by piece. */
  answer(request: ChatRequest, send: Send, signal: AbortSignal): Promise<void> {
    const done = this.#last.then(() => (signal.aborted ? undefined : this.#answer(request, send, signal)))
    this.#last = done.catch(() => undefined)
    return done
  }

  save(file: string): number {
    writeFileSync(file, JSON.stringify(this.#read))
    return this.#read.length
  }

  restore(file: string): number {
    try {
      this.#read = JSON.parse(readFileSync(file, 'utf8')) as string[]
    } catch {
      throw new RequestError(
        400,
        'Unable to restore slot: No available space in KV cache or invalid slot save file',
      )
    }
    return this.#read.length
  }

  erase(): number {
    const { length } = this.#read
    this.#read = []
    return length
  }

  async #answer(request: ChatRequest, sendEvent: Send, signal: AbortSignal): Promise<void> {
    const prompt = promptOf(request)
    const { context, path } = this.#model
    if (prompt.length >= context)
      throw new RequestError(
        400,
        `request (${prompt.length} tokens) exceeds the available context size (${context} tokens), try increasing it`,
        { type: 'exceed_context_size_error', n_prompt_tokens: prompt.length, n_ctx: context },
      )
    const question = textOf(request.messages?.at(-1)?.content)
    const rule = this.#model.rules.find(({ when }) => when === undefined || question.includes(when)) ?? {}
    if (rule.fails) throw new RequestError(rule.fails.status, rule.fails.message, { type: 'server_error' })
    const began = performance.now()
    await wait(rule.delayMs ?? 0, undefined, { signal })
    log(`slot launch_slot_: id  0 | task ${this.#count} | processing task, is_child = 0`)
    const about = {
      created: Math.floor(Date.now() / 1000),
      id: `chatcmpl-${++this.#count}`,
      model: path,
      object: 'chat.completion.chunk',
    }
    const send = (delta: Delta, finish: string | null = null) =>
      sendEvent({ choices: [{ finish_reason: finish, index: 0, delta }], ...about })
    send({ role: 'assistant', content: null })
    const cached = request.cache_prompt === false ? 0 : sharedStart(this.#read, prompt)
    const readAt = performance.now()

    const limit = Math.min(request.max_tokens || Number.POSITIVE_INFINITY, context - prompt.length)
    const written = await this.#write(rule, question, request, limit, send, signal)
    send({}, written.length >= limit ? 'length' : rule.calls ? 'tool_calls' : 'stop')
    this.#read = [...prompt, ...written]
    if (!request.stream_options?.include_usage) return
    const timings = {
      cache_n: cached,
      prompt_n: prompt.length - cached,
      prompt_ms: readAt - began,
      predicted_n: written.length,
      predicted_ms: performance.now() - readAt,
    }
    const usage = {
      completion_tokens: written.length,
      prompt_tokens: prompt.length,
      total_tokens: prompt.length + written.length,
      prompt_tokens_details: { cached_tokens: cached },
    }
    sendEvent({ choices: [], ...about, usage, timings })
  }

  async #write(
    rule: PracticeRule,
    question: string,
    { chat_template_kwargs: template }: ChatRequest,
    limit: number,
    send: (delta: Delta) => void,
    signal: AbortSignal,
  ): Promise<string[]> {
    const thoughts = template?.enable_thinking === false ? [] : wordsOf(rule.thinks ?? '')
    const text = wordsOf((rule.says ?? '').replaceAll('{request}', () => question))
    const words = [
      ...thoughts.map((word) => ({ word, delta: { reasoning_content: word } })),
      ...text.map((word) => ({ word, delta: { content: word } })),
    ]
    const written: string[] = []
    for (const { word, delta } of words) {
      if (written.length === rule.breaksAfter) {
        endAsTold(rule)
        throw new BrokenOff()
      }
      if (written.length >= limit) return written
      if (rule.wordDelayMs) await wait(rule.wordDelayMs, undefined, { signal })
      send(delta)
      written.push(word)
    }
    if (rule.breaksAfter === undefined) endAsTold(rule)
    for (const [index, { name, arguments: values }] of (rule.calls ?? []).entries()) {
      const call = { name, arguments: JSON.stringify(values) }
      send({ tool_calls: [{ index, id: `call-${this.#count}-${index}`, type: 'function', function: call }] })
      written.push(...wordsOf(call.arguments))
    }
    return written
  }
}
