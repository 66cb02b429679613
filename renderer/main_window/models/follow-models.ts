import { findOwnComputer, useDeviceStore } from '#renderer/controls'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import type { AccountPiece, SignOutStep } from '#renderer/session'
import { together } from '#shared/lib'
import { noDownload } from './downloads/index.ts'
import { useModelsStore } from './store/index.ts'

const preferredModelName = () => findOwnComputer()?.genAISettings?.preferredModelName ?? null

/** Hands the main process the models to choose from: without them none runs. */
export const syncModelCatalog = (): (() => void) => {
  let told: unknown[] = []
  const tell = () => {
    const { genAIModelConfigs: models } = useModelsStore.getState()
    const preferred = preferredModelName()
    if (!models || (told[0] === models && told[1] === preferred)) return
    told = [models, preferred]
    sendFromRenderer('models-catalogue', { models, preferredModelName: preferred })
  }
  const tellAnew = async () => {
    // Somebody waits for an answer, also when nothing has changed or the cloud can't be reached.
    told = []
    await useModelsStore.getState().loadModelReferenceGenAI().catch(console.error)
    tell()
  }
  useModelsStore.getState().readStoredModels()
  tell()
  return together(
    useModelsStore.subscribe(tell),
    useDeviceStore.subscribe(tell),
    onRendererEvent('models-catalogue-wanted', () => void tellAnew()),
  )
}

export const modelsData: AccountPiece = {
  name: 'the model catalog',
  isBackground: true,
  fromCloud: () => useModelsStore.getState().loadModelReferenceGenAI(),
}

export const modelsSignOut: SignOutStep = {
  name: 'models',
  forget: () => useModelsStore.setState({ genAIModelConfigs: null, downloadState: noDownload }),
}
