import type { AiHistorySession } from '#shared/ai-history'
import {
  type ContentLedgerItem,
  contentLedgerById,
  reconstructConversationFromTrace,
  type WorkflowStep,
} from '#shared/workflow'
import { type Conversation, newConversation } from './conversation.ts'

const stepsOf = ({ metadata }: AiHistorySession) => (metadata.workflowSteps ?? []) as readonly WorkflowStep[]

/** Restores the steps of a session. Those that were under way when the application ended have failed. */
export const restoreStepsFromSession = (session: AiHistorySession): readonly WorkflowStep[] =>
  stepsOf(session).map((step, index) => ({
    ...step,
    index,
    status: step.status === 'running' ? 'failed' : step.status,
    restored: true,
  }))

/** The texts that the session has kept, also those that only a step holds. Oldest first. */
export const collectSessionContentLedger = (session: AiHistorySession): readonly ContentLedgerItem[] => {
  const stored = ((session.metadata.contentItems ?? []) as readonly ContentLedgerItem[]).filter(
    ({ id, text }) => id && text,
  )
  const items = new Map(contentLedgerById(stored))
  for (const { producedContentId: id, producedContent: text, timestamp, toolCallId } of stepsOf(session))
    if (id && text && !items.has(id))
      items.set(id, {
        id,
        kind: 'generated',
        label: `Restored: ${id}`,
        text,
        createdAt: timestamp ?? 0,
        ...(toolCallId && { toolCallId }),
      })
  return [...items.values()].sort((one, other) => one.createdAt - other.createdAt)
}

/** The conversation of a session that the history has kept, perhaps since yesterday. */
export const conversationOf = (session: AiHistorySession): Conversation => {
  const messages = reconstructConversationFromTrace(session.metadata.modelTrace ?? [])
  return {
    ...newConversation(session.metadata.projectId),
    messages,
    messagesBefore: messages,
    steps: restoreStepsFromSession(session),
    contentItems: collectSessionContentLedger(session),
    session,
    skills: session.metadata.skills ?? [],
    turns: session.messages.filter(({ role }) => role === 'user').length,
  }
}
