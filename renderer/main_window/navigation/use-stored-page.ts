import { useEffect } from 'react'
import { onRendererEvent } from '#renderer/messaging'
import { useVisitMemory } from './visits.ts'

interface PagedStore {
  getState(): {
    readonly offset: number
    loadPage(choice?: { offset?: number }): Promise<void>
  }
}

/**
 * Keeps a store's page of a list up to date while a screen shows it. It begins with the first page, or with the one
 * to which somebody comes back. The channel tells of changes.
 */
export const useStoredPage = (store: PagedStore, changed: Parameters<typeof onRendererEvent>[0]): void => {
  const memory = useVisitMemory()
  useEffect(() => {
    const { loadPage } = store.getState()
    void loadPage({ offset: Number(memory?.get('offset') ?? 0) })
    const stop = onRendererEvent(changed, () => void loadPage())
    return () => {
      stop()
      memory?.set('offset', store.getState().offset)
    }
  }, [store, changed, memory])
}
