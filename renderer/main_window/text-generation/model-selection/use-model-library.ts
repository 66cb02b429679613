import { useEffect, useState } from 'react'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { type DownloadView, describeDownloadFailure, followDownload, noDownload } from '#renderer/models'
import { useModelsStore } from '#renderer/models/store'
import { latestAnswer, together } from '#shared/lib'
import type { ModelLoadUpdate } from '#shared/models'

interface ModelLibrary {
  /** The model that runs when the person chose none. */
  readonly usualName: string | null
  readonly downloadedNames: readonly string[]
  readonly recommendedNames: readonly string[]
  /** In MiB; null when it isn't known. */
  readonly freeMb: number | null
}

const nothingKnown: ModelLibrary = {
  usualName: null,
  downloadedNames: [],
  recommendedNames: [],
  freeMb: null,
}

const look = async (): Promise<ModelLibrary> => {
  const [usualName, downloadedNames, recommended, freeMb] = await Promise.all([
    invokeFromRenderer('models-chosen-name'),
    invokeFromRenderer('models-downloaded-names'),
    // Nobody waits in vain for a model because none can be recommended.
    invokeFromRenderer('models-recommended').catch(() => []),
    invokeFromRenderer('models-free-space'),
  ])
  const recommendedNames = recommended.flatMap(({ name, fits }) => (fits ? [name] : []))
  return { usualName, downloadedNames, recommendedNames, freeMb }
}

type ByName<Value> = Readonly<Record<string, Value>>

const without = <Value>(entries: ByName<Value>, name: string): ByName<Value> =>
  Object.fromEntries(Object.entries(entries).filter(([other]) => other !== name))

/** The models of this computer, and what is being done with them. */
export const useModelLibrary = () => {
  const models = useModelsStore((state) => state.genAIModelConfigs)
  const [library, setLibrary] = useState(nothingKnown)
  const [downloads, setDownloads] = useState<ByName<DownloadView>>({})
  /** Why the last download of a model ended early. */
  const [failures, setFailures] = useState<ByName<string>>({})

  useEffect(() => {
    let isShown = true
    const find = latestAnswer(look)
    const refresh = async () => {
      const latest = await find()
      if (isShown && latest?.answer) setLibrary(latest.answer)
    }
    const follow = (update: ModelLoadUpdate) => {
      const { modelName, status } = update
      if (status !== 'ready' && status !== 'cancelled' && status !== 'error')
        return setDownloads((all) => ({
          ...all,
          [modelName]: followDownload(all[modelName] ?? noDownload, update),
        }))
      setDownloads((all) => without(all, modelName))
      if (status === 'error')
        setFailures((all) => ({ ...all, [modelName]: describeDownloadFailure(update.failure) }))
      void refresh()
    }
    void refresh()
    // Somebody may have made room meanwhile.
    window.addEventListener('focus', refresh)
    const end = together(
      onRendererEvent('models-load-update', follow),
      onRendererEvent('models-deleted', refresh),
      onRendererEvent('models-cache-cleared', refresh),
      // With other models to choose from, another one may run.
      useModelsStore.subscribe((state, before) => {
        if (state.genAIModelConfigs !== before.genAIModelConfigs) void refresh()
      }),
      () => window.removeEventListener('focus', refresh),
    )
    return () => {
      isShown = false
      end()
    }
  }, [])

  return {
    ...library,
    models: models ?? [],
    downloads,
    failures,
    download(name: string) {
      setFailures((all) => without(all, name))
      setDownloads((all) => ({ ...all, [name]: noDownload }))
      sendFromRenderer('models-download', name)
    },
    cancel(name: string) {
      setDownloads((all) => without(all, name))
      sendFromRenderer('models-cancel-download', name)
    },
  }
}

export type ModelLibraryState = ReturnType<typeof useModelLibrary>
