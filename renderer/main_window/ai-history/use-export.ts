import { useTranslation } from 'react-i18next'
import { publish } from '#shared/events'
import { useAiHistoryStore } from './ai-history-store.ts'

/** Saves the whole history as a file, or one session, and says how that went. */
export const useExport = (): ((id?: string) => Promise<void>) => {
  const { t } = useTranslation()
  return async (id) => {
    const { exportHistory, exportSession } = useAiHistoryStore.getState()
    const words = id === undefined ? 'common:aiHistory.export' : 'common:aiHistory.export.run'
    const outcome = await (id === undefined ? exportHistory() : exportSession(id)).catch(() => 'failed')
    if (outcome === 'exported') publish('alertSuccess', { message: t(`${words}.success`) })
    if (outcome === 'failed') publish('alertError', { message: t(`${words}.error`) })
  }
}
