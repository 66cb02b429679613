import { DownloadCancelledError, downloadFailureOf } from '#main/downloads'
import { createLogger, newRunId, openMetricsRecorder } from '#main/node'
import type { ModelLoadUpdate } from '#shared/models'
import type { ModelDownloadManager } from './model-download-manager.ts'

const logger = createLogger('[WorkflowDownload]:')

/** Has the model here that workflows would run on, and tells how it comes. */
export const executeWorkflowDownload = async (
  models: ModelDownloadManager,
  isMetricsOn: boolean,
  tell: (update: ModelLoadUpdate) => void,
): Promise<void> => {
  const recorder = openMetricsRecorder(isMetricsOn, models.cacheDir, {
    runId: `workflow_models_download_${newRunId()}`,
  })
  const model = models.resolvePreferredOrDefault()
  const modelName = models.modelNameForDescriptor(model)
  recorder.set({ phase: 'workflow_models_download' })
  recorder.snapshotMemory('workflow_model_download_pre_')
  recorder.mark('workflow_download_start')
  try {
    await models.ensureModelByDescriptor(model, (progress) => tell({ ...progress, modelName }))
    tell({ status: 'ready', modelName })
    recorder.snapshotMemory('workflow_model_download_post_')
    await recorder.finalize({ download_ms: recorder.since('workflow_download_start') })
  } catch (error) {
    if (error instanceof DownloadCancelledError) {
      tell({ status: 'cancelled', modelName })
      await recorder.finalize({ phase: 'workflow_model_download_cancelled' })
      return
    }
    logger.error('The model for workflows could not be downloaded:', error)
    tell({ status: 'error', failure: downloadFailureOf(error), modelName })
    recorder.snapshotMemory('workflow_model_download_error_')
    await recorder.finalize({
      phase: 'workflow_model_download_error',
      error_message: (error as Error).message,
    })
  }
}
