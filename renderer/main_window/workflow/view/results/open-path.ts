import { useAlertsStore } from '#renderer/alerts'
import { invokeFromRenderer } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import type { FolderTarget } from '../../run-data/index.ts'

/** Opens a file or folder in its program. */
export const openFilePath = async ({ path, name }: FolderTarget): Promise<void> => {
  const answer = await invokeFromRenderer('workflow-open-path', path).catch(() => undefined)
  if (answer?.ok) return
  useAlertsStore.getState().showError(i18n.t('common:smartTasks.aiWorkflows.files.openError', { name }))
}
