import { useAlertsStore } from '#renderer/alerts'
import { findOwnComputer } from '#renderer/controls'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { noDownload } from '#renderer/models'
import { useModelsStore } from '#renderer/models/store'
import { useCurrentUserStore } from '#renderer/session'
import { publish } from '#shared/events'
import { EnableAiWorkflows } from '#shared/features'
import { createUUID } from '#shared/lib'
import { i18n } from '#shared/localization'
import { textPreferences } from '../can-generate-text.ts'
import { usePhiStore } from '../phi-store.ts'

const track = (eventName: string) =>
  publish('analyticsTrackEvent', {
    eventName,
    data: { deviceTypeId: findOwnComputer()?.device.deviceType?.id },
  })

/** Tells how it went, with the texts "success" and "error" below the key. */
const tell = (key: string, isDone: boolean) => {
  const { showError, showSuccess } = useAlertsStore.getState()
  if (isDone) showSuccess(i18n.t(`${key}.success`))
  else showError(i18n.t(`${key}.error`))
}

/** A request that fails has done nothing. */
const succeeds = async (request: Promise<unknown>): Promise<boolean> => {
  try {
    return (await request) !== false
  } catch (error) {
    console.error('Nothing could be cleared:', error)
    return false
  }
}

export const clearMetrics = async (): Promise<void> => {
  sendFromRenderer('text-tasks-stop')
  tell('common:metrics.clear', await succeeds(invokeFromRenderer('models-clear-metrics')))
}

export const showMetrics = async (): Promise<void> => {
  const { showError, showSuccess, showWarning } = useAlertsStore.getState()
  sendFromRenderer('text-tasks-stop')
  try {
    const file = await invokeFromRenderer('models-show-metrics')
    if (!file) showWarning(i18n.t('common:metrics.download.noFile'))
    else if (file.isShown) showSuccess(i18n.t('common:metrics.download.success'))
    else showSuccess(i18n.t('common:metrics.download.manualPath', { path: file.path }))
  } catch (error) {
    console.error('Error downloading metrics:', error)
    showError(i18n.t('common:metrics.download.error'))
  }
}

/** Frees the memory that a model takes; the next task loads it again. */
export const clearResources = async (): Promise<void> => {
  sendFromRenderer('models-stop')
  tell('common:textGeneration.edit.terminate', true)
  track('tasks_resource_clear')
}

const stopTexts = () => {
  const { isRunning, generatingText, isLoadingPhiModel, preparingPhiModel, handleStop } =
    usePhiStore.getState()
  if (isRunning || generatingText || isLoadingPhiModel || preparingPhiModel) handleStop()
}

/** Deletes all models, and fetches those again that this person uses. */
export const clearModelCache = async (): Promise<void> => {
  stopTexts()
  const { isWorkflowPlatformSupported, setDownloadState } = useModelsStore.getState()
  // It would go on working with a model that isn't there any more.
  sendFromRenderer('workflow-terminate', { requestId: `clear-cache-${createUUID()}` })
  setDownloadState(noDownload)
  const isCleared = await succeeds(invokeFromRenderer('models-clear-cache'))
  tell('common:textGeneration.edit.clearModelCache', isCleared)
  if (!isCleared) return
  track('tasks_cache_clear')
  if (!textPreferences().disableTextGeneration) sendFromRenderer('models-download-for-texts')
  if (isWorkflowPlatformSupported && useCurrentUserStore.getState().isFeatureFlagEnabled(EnableAiWorkflows))
    sendFromRenderer('models-download-for-workflows')
}

export const clearAiHistory = async (): Promise<void> =>
  tell('common:aiHistory.clear', await succeeds(invokeFromRenderer('ai-history-clear')))
