import type { AiHistorySession, ModelTraceEntry } from '#shared/ai-history'
import type { ChosenSkill } from '#shared/extensions'
import { createUUID } from '#shared/lib'
import {
  type ContentLedgerItem,
  reconstructConversationFromTrace,
  type StoredMessage,
  type WorkflowStep,
} from '#shared/workflow'

/** What a run leaves behind for the next one that goes on with it. It never changes. */
export interface Conversation {
  /** Another one whenever the worker's own memory of it no longer holds. */
  readonly id: string
  readonly messages: readonly StoredMessage[]
  /** As it was before the last run, for a second try. */
  readonly messagesBefore: readonly StoredMessage[]
  readonly steps: readonly WorkflowStep[]
  readonly contentItems: readonly ContentLedgerItem[]
  /** As the history has it; null when nothing of it is kept. */
  readonly session: AiHistorySession | null
  /** The project in which it began, also when nothing of it is kept. */
  readonly projectId?: string | undefined
  /** Which skills it has taken up. */
  readonly skills: readonly ChosenSkill[]
  /** How many runs it has had. */
  readonly turns: number
}

const MOST_CALLS = 50
const LONGEST_CALL = 300

const callInWords = ({ toolName, toolArgs, status }: WorkflowStep): string =>
  `${toolName}: ${status}, ${JSON.stringify(toolArgs ?? {})}`.slice(0, LONGEST_CALL)

/** A turn that was cut off, and of which the assistant itself has told nothing. The next one has to know of it. */
export const interruptedTurn = (
  goal: string,
  steps: readonly WorkflowStep[] = [],
): readonly ModelTraceEntry[] => {
  const calls = steps.slice(-MOST_CALLS).map(callInWords)
  const content =
    calls.length > 0
      ? ['I was interrupted before I was done. These were my last calls:', ...calls].join('\n')
      : 'I was interrupted before I had done anything.'
  return [
    { role: 'user', content: goal },
    { role: 'assistant', content },
  ]
}

export const newConversation = (projectId?: string): Conversation => ({
  id: createUUID(),
  messages: [],
  messagesBefore: [],
  steps: [],
  contentItems: [],
  session: null,
  projectId,
  skills: [],
  turns: 0,
})

/** Goes on after a run that never began: who asks next may speak of its goal. */
export const withUnheardGoal = (conversation: Conversation, goal: string): Conversation => ({
  ...conversation,
  id: createUUID(),
  messagesBefore: conversation.messages,
  messages: [...conversation.messages, ...reconstructConversationFromTrace(interruptedTurn(goal))],
})

/** Takes out what was said in the last run. What that did stays: it has happened. */
export const beforeLastRun = (conversation: Conversation): Conversation => ({
  ...conversation,
  id: createUUID(),
  messages: conversation.messagesBefore,
})
