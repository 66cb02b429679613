import { join } from 'node:path'
import type { InferenceBackend } from '#main/inferenceWorker'
import type { ModelDownloadManager } from '#main/model-library'
import type { LlamaBuilds } from '#main/model-runtime/builds'
import { detectDeviceCapabilities } from '#main/model-runtime/device'
import type { LlamaServerManager } from '#main/model-runtime/server'
import { IsDebugMode } from '#main/node'
import { LLAMA_SLOT_CONTEXT, type ModelDescriptor } from '#shared/models'

export interface ModelStartParts {
  readonly models: Pick<
    ModelDownloadManager,
    'hasModelCatalog' | 'whenModelCatalogReady' | 'getPreferredModelName' | 'getSelectedModel'
  >
  /** Gives the folder of the model's files, once they are here. */
  readonly bringModel: (model: ModelDescriptor) => Promise<string>
  readonly builds: Pick<LlamaBuilds, 'detectGpuVendors' | 'resolveLaunchCandidates'>
  readonly server: Pick<
    LlamaServerManager,
    'stopForModel' | 'ensureStarted' | 'getActiveBackendInfo' | 'getActiveContextSize'
  >
}

/**
 * Has the person's model run, and tells where. With `isExplicit` somebody waits for it, so it may be downloaded.
 * Null without a model, and when nobody wants it any more.
 */
export const startModel = async (
  { models, bringModel, builds, server }: ModelStartParts,
  isExplicit: boolean,
  signal: AbortSignal,
): Promise<InferenceBackend | null> => {
  const capabilities = await detectDeviceCapabilities()
  const candidates = builds.resolveLaunchCandidates(capabilities, await builds.detectGpuVendors())
  if (candidates.length === 0)
    throw new Error('[InferenceChannel]: No runnable llama-server binary available for this device')

  if (!models.hasModelCatalog) await models.whenModelCatalogReady()
  const model = signal.aborted ? null : await models.getSelectedModel(isExplicit)
  if (!model) return null
  const modelPath = join(await bringModel(model), model.validationFile)

  await server.stopForModel(modelPath)
  if (signal.aborted) return null
  const llamaEndpoint = await server.ensureStarted({
    candidates,
    modelPath,
    contextSize: LLAMA_SLOT_CONTEXT,
    parallel: 1,
    verbose: IsDebugMode,
  })
  return {
    providerType: 'llama_server',
    modelType: model.id,
    modelPath,
    executionProvider: 'auto',
    llamaEndpoint,
    backendInfo: server.getActiveBackendInfo(),
    slotContextSize: server.getActiveContextSize() ?? LLAMA_SLOT_CONTEXT,
  }
}
