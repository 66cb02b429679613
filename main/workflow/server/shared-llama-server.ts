import { join } from 'node:path'
import { resolveProjectorPath } from '#main/model-library'
import { assessLoadNotices, type LlamaLaunchCandidate } from '#main/model-runtime/builds'
import { detectDeviceCapabilities } from '#main/model-runtime/device'
import type { LlamaLaunchConfig, LlamaModalities } from '#main/model-runtime/server'
import { startModelServer } from '#main/model-runtime/start'
import { createLogger } from '#main/node'
import type { WorkflowEndpointUpdate } from '#main/workflowWorker'
import type { LoadNotice, ModelDescriptor } from '#shared/models'
import type { MemoryMode, SharedServerParts } from './records.ts'
import { WindowGrowth } from './window-growth.ts'

const logger = createLogger('[sharedLlamaServer]')

export interface SharedLlamaServerState extends WorkflowEndpointUpdate {
  readonly modelId: string
  readonly modelPath: string
  readonly modalities: LlamaModalities
  readonly memoryMode: MemoryMode
  readonly longModeAvailable: boolean
}

interface SharedServerRequest {
  readonly model: ModelDescriptor
  /** Where the model's memory leaves a choice. */
  readonly memoryMode: MemoryMode
  readonly verbose: boolean
  readonly signal: AbortSignal
  /** Told before the person has to wait longer than usual. */
  readonly onNotices: (notices: readonly LoadNotice[]) => void
}

/** Nobody waited for the server any more when it was about to start. */
export class LlamaServerStartCancelledError extends Error {
  override readonly name = 'LlamaServerStartCancelledError'

  constructor() {
    super('Shared llama-server start was cancelled before launch')
  }
}

const textOnly: LlamaModalities = { vision: false, audio: false }

/** The model server as workflows need it: with room for long conversations, and more of it when one grows. */
export class SharedLlamaServer {
  readonly #parts: SharedServerParts
  readonly #growth: WindowGrowth

  constructor(parts: SharedServerParts) {
    this.#parts = parts
    this.#growth = new WindowGrowth(parts, {
      switchMemoryMode: (mode) => this.switchSharedLlamaMemoryMode(mode),
      state: () => this.#state(),
    })
  }

  async ensureSharedLlamaServer(request: SharedServerRequest): Promise<SharedLlamaServerState> {
    const { model, memoryMode, verbose, signal } = request
    const { builds, server, aiWorkflowsSignal } = this.#parts
    const folder = await this.#parts.bringModel(model)
    if (signal.aborted) throw new LlamaServerStartCancelledError()
    const modelPath = join(folder, model.validationFile)
    const projectorPath = (await resolveProjectorPath(folder)) ?? undefined
    const capabilities = await detectDeviceCapabilities()
    const candidates = builds.resolveLaunchCandidates(capabilities, await builds.detectGpuVendors())
    const [best] = candidates
    if (!best) throw new Error('[sharedLlamaServer] No runnable llama.cpp binary available for this device')
    aiWorkflowsSignal.reportAiWorkflowsEnabled(true, 'sharedLlamaServer')

    const { ramMb } = capabilities
    const { estimatedKBContextCostPerToken } = model
    const sizing = { ramMb, projectorPath, estimatedKBContextCostPerToken }
    const started = await startModelServer(this.#parts, {
      purpose: 'AI Workflows',
      candidates,
      modelPath,
      sizing: { ...sizing, workflowsEnabled: true, visionEnabled: projectorPath !== undefined },
      signal,
      settingsFor: async ({ decision, modelSizeMb, isNew }) => {
        if (isNew && !signal.aborted) {
          const notices = await this.#noticesFor(model, best, modelPath, modelSizeMb)
          if (notices.length > 0) request.onNotices(notices)
        }
        const { tokens, fitMinTokens, tiering, policy } = decision
        const least = tiering ? Math.min(tiering.minTokens, tiering.maxTokens) : tokens
        const mode = policy === 'workflow-device-fit' ? memoryMode : 'standard'
        return {
          ...(projectorPath && { projectorPath }),
          minContextSize: fitMinTokens ?? least,
          memoryMode: mode,
          ...(mode === 'standard' && { slotSavePath: this.#parts.builds.slotFolder }),
          // Otherwise it would stay where it only was for want of room.
          ...(this.#growth.isOnSystemMemory && { startFlavorId: best.flavorId }),
          verbose,
        }
      },
    })
    if (!started) throw new LlamaServerStartCancelledError()
    const longModeAvailable = started.decision.policy === 'workflow-device-fit'
    this.#growth.follow(longModeAvailable ? { ...sizing, modelPath, modelSizeMb: started.modelSizeMb } : null)
    return {
      llamaEndpoint: started.endpoint,
      backendInfo: server.getActiveBackendInfo(),
      slotContextSize: started.contextSize,
      modelId: model.id,
      modelPath,
      modalities: server.getActiveModalities() ?? textOnly,
      memoryMode: server.getMemoryMode(),
      longModeAvailable,
    }
  }

  /** What would have the person wait longer than usual. */
  async #noticesFor(
    model: ModelDescriptor,
    { flavorId }: LlamaLaunchCandidate,
    modelPath: string,
    modelSizeMb: number,
  ): Promise<readonly LoadNotice[]> {
    const { loadHistory, modelName, server } = this.#parts
    return assessLoadNotices({
      record: await loadHistory.getLoadRecord(flavorId, modelPath),
      modelSizeBytes: modelSizeMb * 1024 ** 2,
      modelName: modelName(model),
      driverIssue: server.hasDegradedAfterGpuCrash,
    })
  }

  /** Starts the server anew with the same model. Null when none could be kept. */
  async switchSharedLlamaMemoryMode(mode: MemoryMode): Promise<WorkflowEndpointUpdate | null> {
    const base = this.#growth.takeSavedConfig() ?? this.#parts.server.getLaunchConfig()
    if (!base) return null
    logger.info(`Switching the AI Workflows server to ${mode} memory mode`)
    try {
      await this.#parts.server.ensureStarted(this.#configFor(base, mode))
      return this.#state()
    } catch (error) {
      if (mode === 'standard') {
        logger.error('Could not relaunch in standard memory mode', error)
        return null
      }
      logger.warn('Long memory mode failed to start; staying in standard mode', error)
    }
    try {
      await this.#parts.server.ensureStarted(this.#configFor(base, 'standard'))
      return this.#state()
    } catch (error) {
      logger.error('Could not restore standard memory mode', error)
      return null
    }
  }

  canGrowSharedLlamaWindow(): boolean {
    return this.#growth.isPossible
  }

  /** Makes room for a longer conversation. Null when no server could be kept. */
  growSharedLlamaWindow(): Promise<(WorkflowEndpointUpdate & { readonly grew: boolean }) | null> {
    return this.#growth.grow()
  }

  get memoryMode(): MemoryMode {
    return this.#parts.server.getMemoryMode()
  }

  #configFor({ slotSavePath, ...base }: LlamaLaunchConfig, memoryMode: MemoryMode): LlamaLaunchConfig {
    return {
      ...base,
      memoryMode,
      ...(memoryMode === 'standard' && { slotSavePath: this.#parts.builds.slotFolder }),
    }
  }

  #state(): WorkflowEndpointUpdate | null {
    const { server } = this.#parts
    const llamaEndpoint = server.getEndpoint()
    return (
      llamaEndpoint && {
        llamaEndpoint,
        backendInfo: server.getActiveBackendInfo(),
        slotContextSize: server.getActiveContextSize() ?? 0,
      }
    )
  }
}
