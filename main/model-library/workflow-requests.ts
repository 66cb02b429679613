import { checkWorkflowCapability } from '#main/model-runtime/device'
import { onIpcEvent, tellWindows } from '#main/shell/ipc'
import type { Windows } from './bring-model.ts'
import type { ModelDownloadManager } from './model-download-manager.ts'
import { executeWorkflowDownload } from './workflow-download.ts'

/** Fetches the model for workflows when a window asks for it, where workflows can run at all. */
export const registerWorkflowModelRequests = (
  models: ModelDownloadManager,
  windows: Windows,
  checkCapability = checkWorkflowCapability,
): void => {
  let isMetricsOn = false
  onIpcEvent('usage-metrics-switched', (_event, isOn) => {
    isMetricsOn = isOn
  })
  onIpcEvent('models-download-for-workflows', async () => {
    if (!(await checkCapability()).supported) return
    models.runWithCatalogue(() =>
      executeWorkflowDownload(models, isMetricsOn, (update) => {
        tellWindows(windows, 'models-workflow-load-update', update)
      }),
    )
  })
}
