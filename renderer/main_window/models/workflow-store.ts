import { create } from 'zustand'
import { invokeFromRenderer } from '#renderer/messaging'
import { cloud, readListCopy, writeCopy } from '#renderer/session'
import { ApiResult, type GenAIModelConfig } from '#shared/cloud'
import { GENAI_MODEL_CONFIGS_CACHE } from '#shared/session'
import { type DownloadView, noDownload } from './download-view.ts'

interface WorkflowState {
  /** The models that the cloud offers for this computer; null before the first answer. */
  genAIModelConfigs: readonly GenAIModelConfig[] | null
  /** This computer is strong enough for workflows. */
  isWorkflowPlatformSupported: boolean
  /** Of the model for workflows. */
  downloadState: DownloadView
  loadModelReferenceGenAI(): Promise<ApiResult<unknown>>
  /** Takes up the last copy, with which models also run while the cloud is away. */
  readStoredModels(): void
  setDownloadState(downloadState: DownloadView): void
}

const detectHardware = async () => {
  const [capabilities, vramMb] = await Promise.all([
    invokeFromRenderer('models-capabilities'),
    invokeFromRenderer('computer-get-graphics-memory'),
  ])
  const { ramMb, gpuAvailable, gpuType, npuAvailable, npuType } = capabilities
  return { ramMb, hasGpu: gpuAvailable, hasNpu: npuAvailable, gpuType, npuType, vramMb }
}

/** What a window knows of workflows: for now, whether they can run here and the models that there are. */
export const useWorkflowStore = create<WorkflowState>()((set) => ({
  genAIModelConfigs: null,
  isWorkflowPlatformSupported: false,
  downloadState: noDownload,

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
  setDownloadState: (downloadState) => set({ downloadState }),
}))
