import { useEffect } from 'react'
import { create } from 'zustand'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import type { AiHistoryFilter, AiHistorySession, AiHistorySessionSummary } from '#shared/ai-history'
import { publish } from '#shared/events'
import type { ExportOutcome } from '#shared/ipc'
import { i18n } from '#shared/localization'

export const AI_HISTORY_PAGE_SIZE = 20

interface PageChoice {
  offset?: number
  query?: string
  filter?: AiHistoryFilter
}

interface AiHistoryState {
  items: readonly AiHistorySessionSummary[]
  /** How many pass the query and the filter. */
  total: number
  offset: number
  query: string
  filter: AiHistoryFilter
  /** A page has arrived. */
  isLoaded: boolean

  /** Loads a page of the list. Choices that are left out stay as they are. */
  loadPage(choice?: PageChoice): Promise<void>
  /** Tells the person when something is still there, and answers whether all is gone. */
  deleteSession(id: string): Promise<boolean>
  deleteMany(ids: readonly string[]): Promise<boolean>
  setFavorite(id: string, isFavorite: boolean): Promise<void>
  renameSession(id: string, title: string): Promise<void>
  exportHistory(): Promise<ExportOutcome>
  exportSession(id: string): Promise<ExportOutcome>
}

const nothingYet = { items: [], total: 0, offset: 0, query: '', filter: {}, isLoaded: false }

const lastOffset = (total: number) => Math.floor((total - 1) / AI_HISTORY_PAGE_SIZE) * AI_HISTORY_PAGE_SIZE

const requestPage = async (offset: number, query: string, filter: AiHistoryFilter) => {
  try {
    return await invokeFromRenderer('ai-history-page', {
      offset,
      limit: AI_HISTORY_PAGE_SIZE,
      query,
      ...filter,
    })
  } catch (error) {
    console.error('The history gave no page', error)
    return null
  }
}

/** The page of the history that this window shows. A change is asked for here and arrives with the next page. */
export const useAiHistoryStore = create<AiHistoryState>()((set, get) => {
  /** An answer that others have overtaken shows what nobody asks for any more. */
  let newestRequest = 0
  return {
    ...nothingYet,

    async loadPage(choice = {}) {
      const { offset, query, filter } = { ...get(), ...choice }
      const request = ++newestRequest
      set({ query, filter })
      let page = await requestPage(offset, query, filter)
      // The last entries of the last page may have been deleted.
      if (page && page.items.length === 0 && page.total > 0 && offset > 0) {
        const last = lastOffset(page.total)
        if (last !== offset) page = await requestPage(last, query, filter)
      }
      if (request !== newestRequest) return
      set({
        items: page?.items ?? [],
        total: page?.total ?? 0,
        offset: page?.offset ?? offset,
        isLoaded: true,
      })
    },

    deleteSession: (id) => get().deleteMany([id]),
    async deleteMany(ids) {
      try {
        await invokeFromRenderer('ai-history-delete', ids)
        return true
      } catch (error) {
        console.error('Something of the history could not be deleted:', error)
        publish('alertError', { message: i18n.t('common:aiHistory.delete.error') })
        return false
      }
    },
    setFavorite: (id, isFavorite) => invokeFromRenderer('ai-history-favorite', id, isFavorite),
    renameSession: (id, title) => invokeFromRenderer('ai-history-rename', id, title),
    exportHistory: () => invokeFromRenderer('ai-history-export'),
    exportSession: (id) => invokeFromRenderer('ai-history-export', id),
  }
})

export const historySignOut: SignOutStep = {
  name: 'AI history',
  forget: () => useAiHistoryStore.setState(nothingYet),
}

/** Keeps the shown page up to date while a screen shows it, from the first one on. */
export const useAiHistorySync = (): void => {
  useEffect(() => {
    const { loadPage } = useAiHistoryStore.getState()
    void loadPage({ offset: 0 })
    return onRendererEvent('ai-history-changed', () => void loadPage())
  }, [])
}

export const fetchAiHistorySession = (id: string): Promise<AiHistorySession | null> =>
  invokeFromRenderer('ai-history-session', id)
