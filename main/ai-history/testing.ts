import type { AiHistorySession } from '#shared/ai-history'

/** A text task; its title is its id, and later ids are newer. */
export const sessionNamed = (id: string, changes: Partial<AiHistorySession> = {}): AiHistorySession => ({
  id,
  title: id,
  messages: [
    { id: `${id}-1`, role: 'user', content: 'Write', timestamp: '2026-01-01T00:00:00.000Z' },
    { id: `${id}-2`, role: 'assistant', content: `Text of ${id}`, timestamp: '2026-01-01T00:00:00.000Z' },
  ],
  createdAt: `2026-01-01T00:00:00.000Z ${id}`,
  updatedAt: `2026-01-01T00:00:00.000Z ${id}`,
  source: 'inference',
  isComplete: true,
  metadata: { schemaVersion: 1 },
  ...changes,
})
