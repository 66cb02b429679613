import { randomUUID } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import type { AnswerEvent } from './join-events.ts'
import { endAsTold, type LoadedModel } from './load-model.ts'
import { log } from './log.ts'
import type { PracticeRule } from './practice-model.ts'
import { checkRequest } from './refusals.ts'
import { type ChatRequest, type Content, RequestError } from './request.ts'
import { sharedStart, wordsOf } from './words.ts'

/** Thrown where the connection is to break in the middle of an answer. */
export class BrokenOff extends Error {}

const textOf = (content: Content | undefined): string =>
  typeof content === 'string' ? content : (content ?? []).map(({ text = '' }) => text).join('\n')

/** A picture counts like so many words. */
const IMAGE_WORDS = Array<string>(256).fill('[image]')

const callWords = (name: string, values: string): string[] => ['<call>', ...wordsOf(`${name} ${values}`)]

/** What the model reads: the tools, every message with the marks around it, and the sign that it is to answer. */
const promptOf = ({ messages = [], tools = [] }: ChatRequest): string[] => [
  ...tools.flatMap((tool) => wordsOf(JSON.stringify(tool))),
  ...messages.flatMap(({ role, content, tool_calls: calls = [] }) => [
    `<${role}>`,
    ...wordsOf(textOf(content)),
    ...(Array.isArray(content) ? content.filter(({ type }) => type === 'image_url') : []).flatMap(
      () => IMAGE_WORDS,
    ),
    ...calls.flatMap(({ function: call }) => callWords(call.name, call.arguments)),
    '</>',
  ]),
  '<assistant>',
]

/** What the test says that the model does with this request. */
const ruleOfTest = async (port: number, request: ChatRequest, signal: AbortSignal): Promise<PracticeRule> => {
  const response = await fetch(`http://127.0.0.1:${port}`, {
    method: 'POST',
    body: JSON.stringify(request),
    signal,
  })
  return (await response.json()) as PracticeRule
}

const fileAt = async (path: string, signal: AbortSignal): Promise<void> => {
  while (!existsSync(path)) await wait(20, undefined, { signal })
}

type Delta = AnswerEvent['choices'][number]['delta']
type Send = (event: AnswerEvent) => void

/** The server's one slot: it remembers what it has read, and answers one request after another. */
export class Conversation {
  readonly #model: LoadedModel
  #read: readonly string[] = []
  #last: Promise<unknown> = Promise.resolve()
  #count = 0
  /** Words of the answer that is being written. */
  #decoded: number | null = null

  constructor(model: LoadedModel) {
    this.#model = model
  }

  get slot(): object {
    return { id: 0, is_processing: this.#decoded !== null, next_token: [{ n_decoded: this.#decoded ?? 0 }] }
  }

  /** Sends the answer piece by piece. */
  answer(request: ChatRequest, send: Send, signal: AbortSignal): Promise<void> {
    const done = this.#last.then(() => (signal.aborted ? undefined : this.#answer(request, send, signal)))
    this.#last = done
      .catch(() => undefined)
      .then(() => {
        this.#decoded = null
      })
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
    const { context, path, readsImages = false } = this.#model
    checkRequest(request, path, readsImages)
    this.#decoded = 0
    const prompt = promptOf(request)
    if (prompt.length >= context)
      throw new RequestError(
        400,
        `request (${prompt.length} tokens) exceeds the available context size (${context} tokens), try increasing it`,
        { type: 'exceed_context_size_error', n_prompt_tokens: prompt.length, n_ctx: context },
      )
    const question = textOf(request.messages?.at(-1)?.content)
    const fixed =
      this.#model.rules.find(
        ({ when, withTools }) =>
          (when === undefined || question.includes(when)) && (!withTools || request.tools !== undefined),
      ) ?? {}
    const rule = fixed.askPort ? await ruleOfTest(fixed.askPort, request, signal) : fixed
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
    // The last word is always read again: the answer begins behind it.
    const known = request.cache_prompt === false ? 0 : sharedStart(this.#read, prompt)
    const cached = Math.min(known, prompt.length - 1)
    const readAt = performance.now()

    const limit = Math.min(request.max_tokens || Number.POSITIVE_INFINITY, context - prompt.length)
    const written = await this.#write(rule, question, request, limit, send, signal)
    send({}, written.length >= limit ? 'length' : rule.calls ? 'tool_calls' : 'stop')
    this.#read = [...prompt, ...written]
    if (request.stream && !request.stream_options?.include_usage) return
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
      if (written.length === rule.pause?.after) await fileAt(rule.pause.until, signal)
      if (rule.wordDelayMs) await wait(rule.wordDelayMs, undefined, { signal })
      send(delta)
      this.#decoded = written.push(word)
    }
    if (rule.breaksAfter === undefined) endAsTold(rule)
    const inJson = JSON.stringify(question).slice(1, -1)
    const fill = (values: string) => values.replaceAll('{request}', () => inJson)
    for (const [index, { name, arguments: values }] of (rule.calls ?? []).entries()) {
      const all = typeof values === 'string' ? values : fill(JSON.stringify(values))
      // One that is too long breaks off.
      const call = {
        name,
        arguments: wordsOf(all)
          .slice(0, limit - written.length)
          .join(''),
      }
      const id = randomUUID().replaceAll('-', '')
      send({ tool_calls: [{ index, id, type: 'function', function: call }] })
      written.push(...callWords(name, call.arguments).slice(0, limit - written.length))
    }
    return written
  }
}
