import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { InferenceBackend } from '#main/inferenceWorker'
import type { ModelDownloadManager } from '#main/model-library'
import type { LlamaBuilds } from '#main/model-runtime/builds'
import {
  logSlotContextDecision,
  memoryTierLaunchSettings,
  type SlotContexts,
} from '#main/model-runtime/context'
import { detectDeviceCapabilities } from '#main/model-runtime/device'
import type { LlamaServerManager } from '#main/model-runtime/server'
import { IsDebugMode } from '#main/node'
import type { ModelDescriptor } from '#shared/models'
import { isForceLlamaServer, resolveForcedLlamaServerBackend } from './forced-backend.ts'

export interface ModelStartParts {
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
  readonly slotContexts: SlotContexts
  readonly server: LlamaServerManager
  /** Writes into the log what this application's processes hold. */
  readonly noteMemory: (reason: string) => void
}

const fileSizeMb = async (path: string): Promise<number> => {
  const file = await stat(path).catch(() => null)
  return file ? file.size / 1024 ** 2 : 0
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
  if (signal.aborted) return null
  const model = forced?.model ?? (await models.getSelectedModel(isExplicit))
  if (!model) return null
  const modelPath = join(await bringModel(model), model.validationFile)

  await server.stopForModel(modelPath)
  const isNew = server.getActiveModelPath() !== modelPath
  if (isNew) parts.noteMemory('Before sizing llama-server')
  const decision = await parts.slotContexts.resolveSlotContextDecision({
    candidate,
    ramMb: capabilities.ramMb,
    modelSizeMb: await fileSizeMb(modelPath),
    modelPath,
    estimatedKBContextCostPerToken: model.estimatedKBContextCostPerToken,
    currentFootprintMb: server.getEstimatedFootprintMb(),
    lastWindow: await parts.slotContexts.lastWindows.get(modelPath),
  })
  logSlotContextDecision(decision, 'Intelligent Tasks')
  if (signal.aborted) return null
  const llamaEndpoint = await server.ensureStarted({
    candidates,
    modelPath,
    contextSize: decision.tokens,
    ...(decision.fitMinTokens !== undefined && { fitMinContextSize: decision.fitMinTokens }),
    ...memoryTierLaunchSettings(decision),
    parallel: 1,
    verbose: IsDebugMode,
  })
  if (isNew) await parts.slotContexts.recordLaunchedWindow(decision, modelPath, server)
  return {
    providerType: 'llama_server',
    modelType: model.id,
    modelPath,
    executionProvider: 'auto',
    llamaEndpoint,
    backendInfo: server.getActiveBackendInfo(),
    slotContextSize: server.getActiveContextSize() ?? decision.tokens,
  }
}
