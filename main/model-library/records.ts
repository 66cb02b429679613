import type { GenAIModelConfig } from '#shared/cloud'
import type { DownloadProgress, ModelDescriptor } from '#shared/models'

/** The models that there are for this computer, which of them runs, and their files. */
export interface ModelDownloadManager {
  readonly hasModelCatalog: boolean
  whenModelCatalogReady(): Promise<void>
  /** Null until a window has sent the catalogue. */
  getGenAIModelReferenceModels(): readonly GenAIModelConfig[] | null
  getPreferredModelName(): string | undefined
  setPreferredModelName(name: string): void
  /** With `isExplicit` somebody asked for it, so the model may still have to be downloaded. */
  getSelectedModel(isExplicit: boolean): Promise<ModelDescriptor | null>
  /** Gets the model's files unless they are here. Gives the model's folder. */
  ensureModelByDescriptor(
    model: ModelDescriptor,
    onProgress?: (progress: DownloadProgress) => void,
  ): Promise<string>
  modelNameForDescriptor(model: ModelDescriptor): string
}
