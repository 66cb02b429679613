import {
  AIMessage,
  type BaseMessage,
  type StoredMessage as FrameworkMessage,
  mapChatMessagesToStoredMessages,
  mapStoredMessagesToChatMessages,
  ToolMessage,
} from '@langchain/core/messages'
import type { ModelTraceEntry } from '#shared/ai-history'
import type { Marks } from '#shared/consent'
import { type ChatContent, contentToText, withoutImageData } from '#shared/text-tasks'
import type { ContentLedgerItem, StoredMessage } from '#shared/workflow'
import type { WorkflowConversation } from '../protocol.ts'
import type { ToldSkills } from './describe-skills.ts'
import { dayOf, toldSkillsOf } from './goal-message.ts'
import { HistoryTrimming } from './history-trimming.ts'

/** What the assistant remembers of one conversation, from one run to the next. */
export class AgentConversation {
  readonly id: string
  /** Closed: the last one is an answer, and every call has its result. */
  messages: readonly BaseMessage[]
  readonly trimming = new HistoryTrimming()
  /** The conversation comes from an earlier day. */
  readonly isRestored: boolean
  readonly #earlierContent: readonly ContentLedgerItem[]
  readonly #states = new Map<unknown, unknown>()

  constructor({ conversationId, messages, contentItems }: WorkflowConversation) {
    this.id = conversationId
    this.isRestored = messages.length > 0
    this.#earlierContent = contentItems
    const earlier = mapStoredMessagesToChatMessages(messages as unknown as FrameworkMessage[])
    this.messages = closeMessages(earlier, 'This run was interrupted.')
  }

  /** When its first goal was given, as far as it tells. */
  get startedOn(): Date {
    const day = dayOf(this.messages[0])
    return day ? new Date(day) : new Date()
  }

  /** Everything that the person has written in it. */
  get words(): string {
    const theirs = this.messages.filter((message) => message.getType() === 'human')
    return theirs.map(({ content }) => contentToText(content as ChatContent)).join('\n')
  }

  /** Versions of the skills that the model has read in it. */
  get toldSkills(): ToldSkills {
    return Object.assign({}, ...this.messages.map(toldSkillsOf))
  }

  /** Finds a tool's state for the whole conversation, by the function that makes it. */
  stateOf<State>(create: (earlier: readonly ContentLedgerItem[], told: string) => State): State {
    if (!this.#states.has(create)) {
      const told = this.messages.map(({ content }) => contentToText(content as ChatContent)).join('\n')
      this.#states.set(create, create(this.#earlierContent, told))
    }
    return this.#states.get(create) as State
  }
}

const callsOf = (message: BaseMessage | undefined) => (message as AIMessage | undefined)?.tool_calls ?? []

/**
 * Ends a conversation so that every model takes the next request: each call gets a result, and an answer comes
 * last. The text says why it ended where the assistant didn't. Nobody knows what a call has read or written that had
 * begun by then.
 */
export const closeMessages = (
  messages: readonly BaseMessage[],
  why: string,
  hasBegun: (callId: string) => boolean = () => true,
): readonly BaseMessage[] => {
  if (messages.length === 0) return messages
  const closed: BaseMessage[] = []
  for (const [index, message] of messages.entries()) {
    closed.push(message)
    const next = messages.slice(index + 1).findIndex((other) => other.getType() !== 'tool')
    const results = messages.slice(index + 1, next < 0 ? undefined : index + 1 + next)
    const answered = new Set(results.map((result) => (result as ToolMessage).tool_call_id))
    const open = callsOf(message).filter(({ id }) => id && !answered.has(id))
    closed.push(
      ...open.map(({ id = '', name }) => {
        const additional_kwargs = hasBegun(id) ? {} : { marks: [] }
        return new ToolMessage({ tool_call_id: id, name, content: why, additional_kwargs })
      }),
    )
  }
  const last = closed.at(-1)
  const isAnswered = last?.getType() === 'ai' && callsOf(last).length === 0
  return isAnswered ? closed : [...closed, new AIMessage(why)]
}

/** As the main process keeps them. Pictures leave only their names. */
export const toStoredMessages = (messages: readonly BaseMessage[]): readonly StoredMessage[] =>
  mapChatMessagesToStoredMessages(
    messages.map((message) => withoutImageData(message as BaseMessage & { content: ChatContent })),
  ) as unknown as readonly StoredMessage[]

/** What the model was told and what it did, for people who want to look behind a run. */
export const buildModelTrace = (
  messages: readonly BaseMessage[],
  systemPrompt: string,
): readonly ModelTraceEntry[] => [
  { role: 'system', content: systemPrompt },
  ...messages.map((message): ModelTraceEntry => {
    const content = contentToText(message.content as ChatContent)
    const type = message.getType()
    const { reasoning, marks } = message.additional_kwargs
    const left = Array.isArray(marks) ? { marks: marks as readonly Marks[] } : {}
    if (type === 'tool') {
      const { tool_call_id: toolCallId, name } = message as ToolMessage
      return { role: 'tool', content, toolCallId, ...(name && { name }), ...left }
    }
    if (type !== 'ai') return { role: 'user', content, ...left }
    const toolCalls = callsOf(message).map(({ id, name, args }) => ({ ...(id && { id }), name, args }))
    return {
      role: 'assistant',
      content,
      ...(typeof reasoning === 'string' && reasoning && { reasoning }),
      ...(toolCalls.length > 0 && { toolCalls }),
    }
  }),
]
