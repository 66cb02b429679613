import { type AIMessage, type BaseMessage, HumanMessage, ToolMessage } from '@langchain/core/messages'
import { estimateContentTokens } from '#main/model-client'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import { type ChatContent, contentToText, textBlock } from '#shared/text-tasks'
import { REPLY_TOOL } from '#shared/workflow'
import { contentPreview } from '../content/index.ts'
import type { Tool } from '../tools/index.ts'

/** The latest results of each tool that stay whole. */
const KEPT_RESULTS = 2
/** Cutting a little more than needed keeps the next requests alike for a while, which the server reads faster. */
const TARGET_SHARE = 0.7
const FINGERPRINT_CHARACTERS = 200
const QUOTED_CHARACTERS = 200

const textOf = (message: BaseMessage): string => contentToText(message.content as ChatContent)
const callsOf = (message: BaseMessage) => (message as AIMessage).tool_calls ?? []
const isFrom = (message: BaseMessage | undefined, type: 'human' | 'ai' | 'tool') =>
  message?.getType() === type

/** In characters, pictures included. */
export const sizeOf = (messages: readonly BaseMessage[]): number =>
  messages.reduce(
    (sum, message) =>
      sum +
      estimateContentTokens(message.content as ChatContent) * AVG_CHARS_PER_TOKEN +
      callsOf(message).reduce((size, { name, args }) => size + name.length + JSON.stringify(args).length, 0),
    0,
  )

const quote = (text: string): string => contentPreview(text, QUOTED_CHARACTERS)

/** The assistant's answer, or else the last thing that it wrote. */
const replyIn = (messages: readonly BaseMessage[]): string | undefined => {
  for (const message of messages.filter((one) => isFrom(one, 'ai')).reverse()) {
    const calls = callsOf(message)
    const answer = calls.find(({ name }) => name === REPLY_TOOL)?.args.message
    if (typeof answer === 'string' && answer) return answer
    if (calls.length === 0 && textOf(message).trim()) return textOf(message)
  }
  return undefined
}

/** Sums up the messages before the request at `end`, in a line for each earlier one. */
const summaryBefore = (messages: readonly BaseMessage[], end: number): string => {
  const starts = messages.slice(0, end).flatMap((message, index) => (isFrom(message, 'human') ? [index] : []))
  const lines = starts.map((start, at) => {
    const reply = replyIn(messages.slice(start + 1, starts[at + 1] ?? end))
    const request = messages[start]
    const asked = `- The user asked: "${request ? quote(textOf(request)) : ''}"`
    return reply === undefined ? asked : `${asked} You replied: "${quote(reply)}"`
  })
  return lines.length > 0
    ? `[Earlier in this conversation, removed to save memory:\n${lines.join('\n')}]\n\n`
    : ''
}

const withTextInFront = (message: BaseMessage, text: string): BaseMessage => {
  if (!text) return message
  const { content, id } = message
  return new HumanMessage({
    content: typeof content === 'string' ? text + content : [{ ...textBlock(text) }, ...content],
    ...(id !== undefined && { id }),
  })
}

/** Keeps one conversation as short as the model can hold it. What was left out once stays out. */
export class HistoryTrimming {
  #cut = 0
  readonly #dropped = new Set<string>()
  #count = 0
  #fingerprint = ''

  /** Whether something is left out now. */
  get isTrimmed(): boolean {
    return this.#cut > 0 || this.#dropped.size > 0
  }

  /** The messages that are sent in the place of all, at most so many characters where that can be reached. */
  fit(
    messages: readonly BaseMessage[],
    budget: number,
    tools: readonly Tool[],
    isForced = false,
  ): readonly BaseMessage[] {
    this.#noticeNewConversation(messages)
    const names = new Map(
      messages.flatMap(callsOf).flatMap(({ id, name }) => {
        const tool = tools.find((one) => one.name === name && one.category === 'observe')
        return id && tool ? [[id, tool] as const] : []
      }),
    )
    const view = () => this.#view(messages, names)
    let shown = view()
    if (!isForced && sizeOf(shown) <= budget) return shown

    for (const tool of new Set(names.values())) {
      const results = messages.flatMap((message) => {
        const id = isFrom(message, 'tool') ? (message as ToolMessage).tool_call_id : ''
        return names.get(id) === tool ? [id] : []
      })
      for (const id of results.slice(0, -KEPT_RESULTS)) this.#dropped.add(id)
    }
    shown = view()
    const target = isForced ? budget : budget * TARGET_SHARE
    if (!isForced && sizeOf(shown) <= budget) return shown
    for (const point of this.#cutPoints(messages)) {
      this.#cut = point
      shown = view()
      if (sizeOf(shown) <= target) break
    }
    return shown
  }

  #noticeNewConversation(messages: readonly BaseMessage[]): void {
    const [first] = messages
    const fingerprint = first ? `${first.id}:${textOf(first).slice(0, FINGERPRINT_CHARACTERS)}` : ''
    if (messages.length < this.#count || fingerprint !== this.#fingerprint) {
      this.#cut = 0
      this.#dropped.clear()
    }
    this.#count = messages.length
    this.#fingerprint = fingerprint
  }

  /** Where the rest of the conversation can be understood by itself. */
  #cutPoints(messages: readonly BaseMessage[]): readonly number[] {
    const firstAnswer = messages.findIndex((message) => isFrom(message, 'ai'))
    return messages.flatMap((message, index) => {
      const isTurn =
        isFrom(message, 'human') ||
        (isFrom(message, 'ai') && index !== firstAnswer && !isFrom(messages[index - 1], 'human'))
      return index > this.#cut && isTurn ? [index] : []
    })
  }

  #view(messages: readonly BaseMessage[], names: ReadonlyMap<string, Tool>): readonly BaseMessage[] {
    const noted = messages.map((message) => {
      if (!isFrom(message, 'tool')) return message
      const { tool_call_id: id } = message as ToolMessage
      if (!this.#dropped.has(id)) return message
      const { name = 'observe', isGathering = false } = names.get(id) ?? {}
      const content = isGathering
        ? `[earlier ${name} result dropped to save context. Gathered text stays saved — use list_stored_content / get_stored_content to read one back, or call ${name} again for a different target.]`
        : `[earlier ${name} result dropped to save context. Work from the most recent ${name} result below; only run it again if you have acted since then.]`
      return new ToolMessage({ tool_call_id: id, content })
    })
    if (this.#cut === 0) return noted
    const request = noted.slice(0, this.#cut + 1).findLastIndex((message) => isFrom(message, 'human'))
    const kept = noted[request]
    if (!kept) {
      const firstAnswer = noted.findIndex((message) => isFrom(message, 'ai'))
      return [...noted.slice(0, firstAnswer), ...noted.slice(this.#cut)]
    }
    const rest = noted.slice(request === this.#cut ? this.#cut + 1 : this.#cut)
    return [withTextInFront(kept, summaryBefore(messages, request)), ...rest]
  }
}
