import { handleIpcInvoke, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { withTimeout } from '#shared/lib'
import type { ModelDescriptor } from '#shared/models'
import { bringModel, type Windows } from './bring-model.ts'
import type { ModelDownloadManager } from './model-download-manager.ts'

/** Somebody who has just signed in may agree to a download before the catalogue is there. */
const CATALOGUE_LIMIT_MS = 15_000

/** Answers what windows ask about models, and does with them what people want there. */
export const registerModelRequests = (models: ModelDownloadManager, windows: Windows): void => {
  const download = (model: ModelDescriptor) =>
    // The windows have been told of a failure.
    bringModel(models, windows, model, true).catch(() => undefined)

  onIpcEvent('models-catalogue', (_event, { models: offered, preferredModelName }) => {
    models.setPreferredModelName(preferredModelName)
    void models.receiveCatalogue(offered)
  })
  onIpcEvent('models-download', (_event, name) => {
    const model = models.findDescriptor(name)
    // A window may still show a model that the latest catalogue lacks.
    if (model) void download(model)
  })
  onIpcEvent('models-cancel-download', (_event, name) =>
    name ? models.cancelDownload(name) : models.cancelAllDownloads(),
  )
  onIpcEvent('models-download-for-texts', async () => {
    await withTimeout(models.whenModelCatalogReady(), CATALOGUE_LIMIT_MS).catch(() => undefined)
    await download(models.resolvePreferredOrDefault())
  })

  handleIpcInvoke('models-is-offered', () => models.isModelOffered())
  handleIpcInvoke('models-ask-again', async () => {
    const arrival = models.nextCatalogue()
    sendToRenderer(windows.mainWindow, 'models-catalogue-wanted')
    await withTimeout(arrival, CATALOGUE_LIMIT_MS).catch(() => undefined)
    return models.isModelOffered()
  })
  handleIpcInvoke('models-is-downloaded', () =>
    models.isDescriptorDownloaded(models.resolvePreferredOrDefault()),
  )
  handleIpcInvoke('models-chosen-name', () =>
    models.modelNameForDescriptor(models.resolvePreferredOrDefault()),
  )
  handleIpcInvoke('models-fits-on-disk', () => models.preferredOrDefaultModelFitsOnDisk())
  handleIpcInvoke('models-downloaded-names', () => models.getDownloadedModelNames())
}
