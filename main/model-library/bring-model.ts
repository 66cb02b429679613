import { DownloadCancelledError, downloadFailureOf } from '#main/downloads'
import { createLogger } from '#main/node'
import { type MainWindow, type PanelWindow, tellWindows } from '#main/shell/ipc'
import type { ModelDescriptor, ModelLoadUpdate } from '#shared/models'
import type { ModelDownloadManager } from './model-download-manager.ts'

const logger = createLogger('[BringModel]:')

export interface Windows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
}

type UpdateWithoutName = ModelLoadUpdate extends infer Update
  ? Update extends unknown
    ? Omit<Update, 'modelName'>
    : never
  : never

/**
 * Has the model's files here, gives their folder, and tells both windows how they come. Of a model that was here
 * already they hear only when the person asked for it there.
 */
export const bringModel = async (
  models: Pick<ModelDownloadManager, 'ensureModelByDescriptor' | 'modelNameForDescriptor'>,
  windows: Windows,
  model: ModelDescriptor,
  isAskedFor = false,
): Promise<string> => {
  const modelName = models.modelNameForDescriptor(model)
  let isTold = isAskedFor
  const tell = (update: UpdateWithoutName) => {
    isTold = true
    const named = { ...update, modelName } as ModelLoadUpdate
    tellWindows(windows, 'models-load-update', named)
  }
  try {
    const folder = await models.ensureModelByDescriptor(model, tell)
    if (isTold) tell({ status: 'ready' })
    return folder
  } catch (error) {
    if (error instanceof DownloadCancelledError) tell({ status: 'cancelled' })
    else {
      logger.error('A model could not be downloaded:', error)
      tell({ status: 'error', failure: downloadFailureOf(error) })
    }
    throw error
  }
}
