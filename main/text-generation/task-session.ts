import {
  type AiHistoryMessage,
  type AiHistoryMetadata,
  type AiHistorySession,
  sessionTitleOf,
} from '#shared/ai-history'
import { createUUID } from '#shared/lib'
import type { TextTaskResult, TextTaskType } from '#shared/text-tasks'

/** What somebody asked for, as the history keeps it. The answer is still missing. */
export const startSession = (
  prompt: string,
  taskType: TextTaskType,
  metadata: Omit<AiHistoryMetadata, 'schemaVersion' | 'source' | 'taskType'>,
): AiHistorySession => {
  const now = new Date().toISOString()
  const content = prompt.trim()
  return {
    id: createUUID(),
    title: sessionTitleOf(content) || taskType,
    messages: content ? [{ id: createUUID(), role: 'user', content, timestamp: now, taskType }] : [],
    createdAt: now,
    updatedAt: now,
    source: 'inference',
    isComplete: false,
    metadata: { schemaVersion: 1, source: 'inference', taskType, ...metadata },
  }
}

/** The session with what the model wrote. Of a text that was stopped only its beginning is known. */
export const completeSession = (
  session: AiHistorySession,
  { text, model, taskType, reasoning }: Pick<TextTaskResult, 'text'> & Partial<TextTaskResult>,
): AiHistorySession => {
  const now = new Date().toISOString()
  const answer: AiHistoryMessage = {
    id: createUUID(),
    role: 'assistant',
    content: text,
    timestamp: now,
    ...(model && { model }),
    ...(taskType && { taskType }),
    ...(reasoning && { reasoning }),
  }
  return {
    ...session,
    messages: [...session.messages, answer],
    updatedAt: now,
    isComplete: true,
    ...(model && { model }),
    metadata: { ...session.metadata, ...(model && { model }), ...(taskType && { taskType }) },
  }
}
