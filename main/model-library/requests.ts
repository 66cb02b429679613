import { DownloadCancelledError, DownloadError } from '#main/downloads'
import { createLogger } from '#main/node'
import {
  handleIpcInvoke,
  type MainWindow,
  onIpcEvent,
  type PanelWindow,
  sendToRenderer,
} from '#main/shell/ipc'
import { withTimeout } from '#shared/lib'
import type { ModelDescriptor, ModelLoadUpdate } from '#shared/models'
import type { ModelDownloadManager } from './model-download-manager.ts'

const logger = createLogger('[ModelDownloadManager]:')
/** Somebody who has just signed in may agree to a download before the catalogue is there. */
const CATALOGUE_LIMIT_MS = 15_000

interface Windows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
}

type UpdateWithoutName = ModelLoadUpdate extends infer Update
  ? Update extends unknown
    ? Omit<Update, 'modelName'>
    : never
  : never

/** Answers what windows ask about models, and does with them what people want there. */
export const registerModelRequests = (models: ModelDownloadManager, windows: Windows): void => {
  const download = async (model: ModelDescriptor): Promise<void> => {
    const modelName = models.modelNameForDescriptor(model)
    const tell = (update: UpdateWithoutName) => {
      const named = { ...update, modelName } as ModelLoadUpdate
      sendToRenderer(windows.mainWindow, 'models-load-update', named)
      sendToRenderer(windows.panelWindow, 'models-load-update', named)
    }
    try {
      await models.ensureModelByDescriptor(model, tell)
      tell({ status: 'ready' })
    } catch (error) {
      if (error instanceof DownloadCancelledError) tell({ status: 'cancelled' })
      else {
        logger.error('A model could not be downloaded:', error)
        const failure = error instanceof DownloadError ? error.failure : ({ reason: 'failed' } as const)
        tell({ status: 'error', failure })
      }
    }
  }

  onIpcEvent('models-catalogue', (_event, { models: offered, preferredModelName }) => {
    models.setPreferredModelName(preferredModelName)
    void models.receiveCatalogue(offered)
  })
  onIpcEvent('models-download', (_event, name) => void download(models.resolveDescriptor(name)))
  onIpcEvent('models-cancel-download', (_event, name) =>
    name ? models.cancelDownload(name) : models.cancelAllDownloads(),
  )
  onIpcEvent('models-download-for-texts', async () => {
    await withTimeout(models.whenModelCatalogReady(), CATALOGUE_LIMIT_MS).catch(() => undefined)
    await download(models.resolvePreferredOrDefault())
  })

  handleIpcInvoke('models-is-downloaded', () =>
    models.isDescriptorDownloaded(models.resolvePreferredOrDefault()),
  )
  handleIpcInvoke('models-fits-on-disk', () => models.preferredOrDefaultModelFitsOnDisk())
  handleIpcInvoke('models-downloaded-names', () => models.getDownloadedModelNames())
}
