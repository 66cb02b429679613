import { useTranslation } from 'react-i18next'
import { DownloadProgressCard } from '#renderer/design-system/progress'
import type { DownloadView } from '#renderer/models'
import { useModelsStore } from '#renderer/models/store'
import { usePhiStore } from './phi-store.ts'

const detailsOf = ({ progress, totalSize, speed, timeRemaining, message }: DownloadView) => ({
  downloadProgress: progress,
  downloadTotalSize: totalSize,
  downloadSpeed: speed,
  downloadTimeRemaining: timeRemaining,
  downloadMessage: message,
})

/** How far the models are that are being fetched. */
export const ModelLoadingIndicator = () => {
  const { t } = useTranslation()
  const workflowDownload = useModelsStore((state) => state.downloadState)
  const textDownload = usePhiStore((state) => state.downloadInfo)
  const isLoadingForTexts = usePhiStore((state) => state.isLoadingPhiModel)
  const cancelModelDownload = usePhiStore((state) => state.cancelModelDownload)
  const isExtracting = workflowDownload.isPreparing || textDownload.isPreparing
  const shown = workflowDownload.isDownloading ? workflowDownload : textDownload

  if (workflowDownload.isDownloading || (isLoadingForTexts && !textDownload.isPreparing))
    return (
      <DownloadProgressCard
        icon="download"
        title={t('common:intelligentTasks.loading.loadingModels')}
        {...detailsOf(shown)}
        onCancel={cancelModelDownload}
      />
    )
  if (!isExtracting) return null
  return (
    <DownloadProgressCard icon="download" title={t('common:intelligentTasks.loading.extractingModels')} />
  )
}
