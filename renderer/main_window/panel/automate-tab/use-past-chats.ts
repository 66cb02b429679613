import { useEffect, useState } from 'react'
import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import type { AiHistorySessionSummary } from '#shared/ai-history'

const DEBOUNCE_MS = 300
const SHOWN = 8

/** Whether there is a past chat at all. It follows the history. */
export const useHasPastChats = (): boolean => {
  const request = { offset: 0, limit: 1, source: 'workflow' } as const
  const page = useAnswer('ai-history-changed', () => invokeFromRenderer('ai-history-page', request))
  return page !== undefined && page.total > 0
}

interface PastChats {
  readonly items: readonly AiHistorySessionSummary[]
  readonly isLoading: boolean
  /** What the shown chats were looked for by. */
  readonly query: string
}

/** The newest chats, or those with these words in them, for as long as somebody looks for one. */
export const usePastChats = (isOpen: boolean, text: string): PastChats => {
  const [query, setQuery] = useState('')
  const [chats, setChats] = useState<Omit<PastChats, 'query'>>({ items: [], isLoading: false })
  const wanted = text.trim()
  useEffect(() => {
    const timer = setTimeout(() => setQuery(wanted), wanted ? DEBOUNCE_MS : 0)
    return () => clearTimeout(timer)
  }, [wanted])
  useEffect(() => {
    if (!isOpen) return
    let isWanted = true
    setChats(({ items }) => ({ items, isLoading: true }))
    const request = { offset: 0, limit: SHOWN, source: 'workflow', ...(query && { query }) } as const
    invokeFromRenderer('ai-history-page', request).then(
      ({ items }) => isWanted && setChats({ items, isLoading: false }),
      (error) => {
        console.error('The history gave no past chats:', error)
        if (isWanted) setChats({ items: [], isLoading: false })
      },
    )
    return () => {
      isWanted = false
    }
  }, [isOpen, query])
  return { ...chats, query }
}
