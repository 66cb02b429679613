import { invokeFromRenderer } from '#renderer/messaging'
import { cloud, readListCopy, writeCopy } from '#renderer/session'
import { ApiResult, type GenAIModelConfig } from '#shared/cloud'
import { GENAI_MODEL_CONFIGS_CACHE } from '#shared/session'

export interface ModelCatalogueState {
  /** The models that the cloud offers for this computer; null before the first answer. */
  genAIModelConfigs: readonly GenAIModelConfig[] | null
  loadModelReferenceGenAI(): Promise<ApiResult<unknown>>
  /** Takes up the last copy, with which models also run while the cloud is away. */
  readStoredModels(): void
}

const detectHardware = async () => {
  const [capabilities, vramMb] = await Promise.all([
    invokeFromRenderer('models-capabilities'),
    invokeFromRenderer('computer-get-graphics-memory'),
  ])
  const { ramMb, gpuAvailable, gpuType, npuAvailable, npuType } = capabilities
  return { ramMb, hasGpu: gpuAvailable, hasNpu: npuAvailable, gpuType, npuType, vramMb }
}

/** The part of the store that knows which models there are. */
export const createModelCatalogue = (
  set: (known: Pick<ModelCatalogueState, 'genAIModelConfigs'>) => void,
): ModelCatalogueState => ({
  genAIModelConfigs: null,

  async loadModelReferenceGenAI() {
    const answer = await cloud().models.getAvailableGenAIModels(await detectHardware())
    const { data } = answer
    if (answer.resultType !== 'Ok' || !Array.isArray(data)) return answer
    writeCopy(GENAI_MODEL_CONFIGS_CACHE, data)
    set({ genAIModelConfigs: data })
    return ApiResult.Ok()
  },
  readStoredModels() {
    const stored = readListCopy<GenAIModelConfig>(GENAI_MODEL_CONFIGS_CACHE)
    if (stored.length > 0) set({ genAIModelConfigs: stored })
  },
})
