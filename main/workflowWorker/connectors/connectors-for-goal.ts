import type { AIMessage, BaseMessage } from '@langchain/core/messages'
import { mcpToolName } from '#shared/extensions'
import { goalTerms } from '#shared/relevance'
import { type ChatContent, contentToText } from '#shared/text-tasks'
import { isMcpToolName, ownWordsOf } from '#shared/workflow'
import type { WorkflowRunParams } from '../protocol.ts'
import { selectMcpServersForGoal } from './choose-connectors.ts'
import type { Wanted } from './run-connectors.ts'

interface Conversation {
  readonly messages: readonly BaseMessage[]
  stateOf<State>(create: () => State): State
}

interface Remembered {
  /** Connectors that the person has chosen in the conversation. */
  readonly chosenIds: Set<string>
  /** Connectors of its last run. */
  lastIds: readonly string[]
}

const createRemembered = (): Remembered => ({ chosenIds: new Set(), lastIds: [] })

/** Names the connectors' tools that the last goal took for which there were any. */
const lastToolsIn = (messages: readonly BaseMessage[]): ReadonlySet<string> => {
  const names = new Set<string>()
  for (const message of messages.toReversed()) {
    if (message.getType() === 'human' && names.size > 0) break
    for (const { name } of (message as Partial<AIMessage>).tool_calls ?? [])
      if (isMcpToolName(name)) names.add(name)
  }
  return names
}

const endsWithQuestion = (messages: readonly BaseMessage[]): boolean =>
  /[?？]\s*$/.test(contentToText(messages.at(-1)?.content as ChatContent | undefined))

/**
 * Picks the connectors for a goal by the person's own words. Each is a program that starts, or a service that is
 * asked, so an earlier goal counts only for those that it really took, and for all that it had when the assistant
 * asked something back.
 */
export const connectorsForGoal = (
  { goal, displayGoal = goal, pastedTexts, connectors, selectedMcpServerIds = [], skills }: WorkflowRunParams,
  conversation: Conversation,
): Omit<Wanted, 'freeTokens'> => {
  const { offered = [], choosesTools = true } = connectors ?? {}
  const remembered = conversation.stateOf(createRemembered)
  for (const id of selectedMcpServerIds) remembered.chosenIds.add(id)
  // Whoever chooses a skill means what it is for; its instructions may speak of anything.
  const wanted = skills.flatMap((skill) => (skill.isForGoal && skill.isChosen ? [skill.description] : []))
  const words = [ownWordsOf(displayGoal, pastedTexts), ...wanted].join('\n')
  const lastTools = lastToolsIn(conversation.messages)
  const isAnswer = endsWithQuestion(conversation.messages)
  const earlier = offered.filter(
    ({ id, name }) =>
      (isAnswer && remembered.lastIds.includes(id)) ||
      [...lastTools].some((tool) => tool.startsWith(mcpToolName(name, ''))),
  )
  const selected = selectMcpServersForGoal(
    goalTerms(words),
    offered,
    [...remembered.chosenIds],
    earlier.map(({ id }) => id),
  )
  remembered.lastIds = selected.map(({ id }) => id)
  return { connectors: selected, words, lastTools, choosesTools }
}
