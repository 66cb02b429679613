import { access, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { Shell } from 'electron'
import type { ModelRecommender } from '#main/model-runtime/context'
import type { LlamaServerManager } from '#main/model-runtime/server'
import { createLogger, getFreeSpaceMb, METRICS_FILE, METRICS_FOLDER } from '#main/node'
import { handleIpcInvoke, tellWindows } from '#main/shell/ipc'
import type { Windows } from './bring-model.ts'
import { deriveModelCacheDir } from './descriptors.ts'
import type { ModelDownloadManager } from './model-download-manager.ts'

const logger = createLogger('[ModelDownloadManager]:')

interface StorageParts {
  readonly models: ModelDownloadManager
  readonly recommender: Pick<ModelRecommender, 'recommendModelsForThisDevice'>
  readonly server: Pick<LlamaServerManager, 'stop' | 'getActiveModelPath'>
  readonly windows: Windows
  readonly shell: Pick<Shell, 'showItemInFolder'>
}

/** What windows ask about the room that models take, and how people get it back. */
export const registerStorageRequests = ({
  models,
  recommender,
  server,
  windows,
  shell,
}: StorageParts): void => {
  const { cacheDir } = models
  const metricsFolder = join(cacheDir, METRICS_FOLDER)

  handleIpcInvoke('models-recommended', () =>
    recommender.recommendModelsForThisDevice(models.getGenAIModelReferenceModels() ?? [], ({ fileUrl }) =>
      models.filesOf(deriveModelCacheDir(fileUrl)),
    ),
  )
  handleIpcInvoke('models-free-space', () => getFreeSpaceMb(cacheDir))
  handleIpcInvoke('models-delete', async (_event, name) => {
    // Windows lets nobody delete a file that a program has open.
    if (server.getActiveModelPath() === (await models.filesOf(name))?.modelPath) await server.stop()
    const isDeleted = await models.deleteModel(name)
    if (isDeleted) tellWindows(windows, 'models-deleted', name)
    return isDeleted
  })
  handleIpcInvoke('models-clear-cache', async () => {
    await server.stop()
    const isCleared = await models.deleteAllModels()
    if (isCleared) tellWindows(windows, 'models-cache-cleared')
    return isCleared
  })

  handleIpcInvoke('models-clear-metrics', async () => {
    try {
      // Beside the present file lie those that had grown too large.
      const names = await readdir(metricsFolder).catch(() => [])
      for (const name of names) await rm(join(metricsFolder, name), { force: true })
      return true
    } catch (error) {
      logger.error('The metrics could not be deleted:', error)
      return false
    }
  })
  handleIpcInvoke('models-show-metrics', async () => {
    const path = join(metricsFolder, METRICS_FILE)
    try {
      await access(path)
    } catch {
      return null
    }
    try {
      shell.showItemInFolder(path)
      return { path, isShown: true }
    } catch (error) {
      logger.error('Error opening metrics file:', error)
      return { path, isShown: false }
    }
  })
}
