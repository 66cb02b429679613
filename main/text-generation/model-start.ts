import { join } from 'node:path'
import type { InferenceBackend } from '#main/inferenceWorker'
import { type ModelDownloadManager, resolveProjectorPath } from '#main/model-library'
import type { LlamaBuilds } from '#main/model-runtime/builds'
import type { AiWorkflowsSignal } from '#main/model-runtime/context'
import { detectDeviceCapabilities, workflowCapabilityOf } from '#main/model-runtime/device'
import { type ServerStartParts, startModelServer } from '#main/model-runtime/start'
import { IsDebugMode } from '#main/node'
import type { ModelDescriptor } from '#shared/models'
import { isForceLlamaServer, resolveForcedLlamaServerBackend } from './forced-backend.ts'

export interface ModelStartParts extends ServerStartParts {
  readonly models: Pick<
    ModelDownloadManager,
    | 'hasModelCatalog'
    | 'hasRuntimeModel'
    | 'whenModelCatalogReady'
    | 'getPreferredModelName'
    | 'getSelectedModel'
  >
  /** Gives the folder of the model's files, once they are here. */
  readonly bringModel: (model: ModelDescriptor) => Promise<string>
  readonly builds: LlamaBuilds
  /** Tells whether workflows will want more room than texts do. */
  readonly aiWorkflowsSignal: AiWorkflowsSignal
}

/**
 * Has the person's model run, and tells where. With `isExplicit` somebody waits for it, so it may be downloaded.
 * Null without a model, and when nobody wants it any more.
 */
export const startModel = async (
  parts: ModelStartParts,
  isExplicit: boolean,
  signal: AbortSignal,
): Promise<InferenceBackend | null> => {
  const { models, bringModel, builds, server } = parts
  const capabilities = await detectDeviceCapabilities()
  const forced = isForceLlamaServer(process.env)
    ? await resolveForcedLlamaServerBackend(builds, capabilities, process.env)
    : null
  const candidates =
    forced?.candidates ?? builds.resolveLaunchCandidates(capabilities, await builds.detectGpuVendors())
  const [candidate] = candidates
  if (!candidate)
    throw new Error('[InferenceChannel]: No runnable llama-server binary available for this device')

  if (!forced && !models.hasModelCatalog) await models.whenModelCatalogReady()
  if (server.getEndpoint() === null && workflowCapabilityOf(capabilities).supported)
    await parts.aiWorkflowsSignal.awaitAiWorkflowsSignal()
  if (signal.aborted) return null
  const model = forced?.model ?? (await models.getSelectedModel(isExplicit))
  if (!model) return null
  const folder = await bringModel(model)
  const modelPath = join(folder, model.validationFile)

  const { estimatedKBContextCostPerToken } = model
  const started = await startModelServer(parts, {
    purpose: 'Intelligent Tasks',
    candidates,
    modelPath,
    sizing: { ramMb: capabilities.ramMb, estimatedKBContextCostPerToken },
    settingsFor: async ({ decision, isNew }) => ({
      verbose: IsDebugMode,
      // With the same as the assistant needs, that won't have the model loaded once more.
      ...(isNew &&
        decision.policy.startsWith('workflow') && {
          slotSavePath: builds.slotFolder,
          projectorPath: (await resolveProjectorPath(folder)) ?? undefined,
        }),
    }),
    signal,
  })
  if (!started) return null
  return {
    providerType: 'llama_server',
    modelType: model.id,
    modelPath,
    executionProvider: 'auto',
    llamaEndpoint: started.endpoint,
    backendInfo: server.getActiveBackendInfo(),
    slotContextSize: started.contextSize,
  }
}
