import { useEffect, useState } from 'react'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { AiHistorySessionSummary } from '#shared/ai-history'
import { latestAnswer } from '#shared/lib'

/** The newest sessions, for a page that is about more than them. Undefined before the first answer. */
export const useRecentAiHistory = (count: number): readonly AiHistorySessionSummary[] | undefined => {
  const [items, setItems] = useState<readonly AiHistorySessionSummary[]>()
  useEffect(() => {
    let isShown = true
    const ask = latestAnswer(() => invokeFromRenderer('ai-history-page', { offset: 0, limit: count }))
    const load = async () => {
      const latest = await ask()
      if (latest?.answer && isShown) setItems(latest.answer.items)
    }
    void load()
    const end = onRendererEvent('ai-history-changed', () => void load())
    return () => {
      isShown = false
      end()
    }
  }, [count])
  return items
}
