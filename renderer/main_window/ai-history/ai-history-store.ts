import { create } from 'zustand'
import { invokeFromRenderer } from '#renderer/messaging'
import { useStoredPage } from '#renderer/navigation'
import type { SignOutStep } from '#renderer/session'
import type { AiHistoryFilter, AiHistorySession, AiHistorySessionSummary } from '#shared/ai-history'
import { publish } from '#shared/events'
import type { ExportOutcome } from '#shared/ipc'
import { latestPage } from '#shared/lib'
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
  /** Nothing is kept at all: what is shown was asked for without a query or a filter. */
  isEmpty: boolean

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

const nothingYet = { items: [], total: 0, offset: 0, query: '', filter: {}, isLoaded: false, isEmpty: false }

/** The page of the history that this window shows. A change is asked for here and arrives with the next page. */
export const useAiHistoryStore = create<AiHistoryState>()((set, get) => {
  const askForPage = latestPage(
    (offset, choice: Pick<AiHistoryState, 'query' | 'filter'>) =>
      invokeFromRenderer('ai-history-page', {
        offset,
        limit: AI_HISTORY_PAGE_SIZE,
        query: choice.query,
        ...choice.filter,
      }),
    AI_HISTORY_PAGE_SIZE,
  )
  return {
    ...nothingYet,

    async loadPage(choice = {}) {
      const { offset, query, filter } = { ...get(), ...choice }
      set({ query, filter })
      const page = await askForPage(offset, { query, filter })
      const isLimited = Boolean(query.trim()) || Object.keys(filter).length > 0
      if (page) set({ ...page, isLoaded: true, isEmpty: page.total === 0 && !isLimited })
    },

    deleteSession: (id) => get().deleteMany([id]),
    async deleteMany(ids) {
      try {
        await invokeFromRenderer('ai-history-delete', ids)
        publish('alertSuccess', { message: i18n.t('common:aiHistory.delete.done', { count: ids.length }) })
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

export const useAiHistorySync = (): void => useStoredPage(useAiHistoryStore, 'ai-history-changed')

export const fetchAiHistorySession = (id: string): Promise<AiHistorySession | null> =>
  invokeFromRenderer('ai-history-session', id)
