import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import type { AiHistorySessionSummary } from '#shared/ai-history'

/** The newest sessions, for a page that is about more than them. Undefined before the first answer. */
export const useRecentAiHistory = (count: number): readonly AiHistorySessionSummary[] | undefined =>
  useAnswer(
    'ai-history-changed',
    () => invokeFromRenderer('ai-history-page', { offset: 0, limit: count }),
    count,
  )?.items
