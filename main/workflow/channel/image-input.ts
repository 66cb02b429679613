import type { ModelDownloadManager } from '#main/model-library'
import { supportedImageFormatLabels } from '#shared/files'
import type { ImageInputCapability } from '#shared/workflow'
import type { SharedLlamaServerState } from '../server/index.ts'

type Models = Pick<
  ModelDownloadManager,
  'resolvePreferredOrDefault' | 'findModelByDescriptor' | 'modelNameForDescriptor'
>

/** Whether the model that the person has chosen could look at a picture now, and why not. */
export const buildImageInputCapability = (
  models: Models,
  loaded: Pick<SharedLlamaServerState, 'modelId' | 'modalities'> | null,
): ImageInputCapability => {
  const model = models.resolvePreferredOrDefault()
  const modelSupportsImages = models.findModelByDescriptor(model)?.supportsVisionInput === true
  const answer = {
    modelSupportsImages,
    modelName: models.modelNameForDescriptor(model),
    formats: supportedImageFormatLabels,
  }
  const modalities = loaded?.modelId === model.id ? loaded.modalities : null
  if (modalities?.vision) return { ...answer, supported: true }
  if (!modelSupportsImages) return { ...answer, supported: false, reason: 'model-text-only' }
  return { ...answer, supported: false, reason: modalities ? 'projector-missing' : 'model-not-loaded' }
}
