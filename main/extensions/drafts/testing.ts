import type { AiHistorySession } from '#shared/ai-history'

/** A session of the AI history in which somebody did these steps. */
export const sessionOf = (
  workflowSteps: readonly object[],
  changes: Partial<AiHistorySession> = {},
  contentItems: readonly object[] = [],
): AiHistorySession => ({
  id: 'session',
  title: 'A letter',
  messages: [],
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  source: 'workflow',
  isComplete: true,
  metadata: { schemaVersion: 1, workflowGoal: 'Write to Ada', workflowSteps, contentItems },
  ...changes,
})
