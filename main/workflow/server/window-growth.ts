import { type LlamaLaunchCandidate, sharedMemoryVulkanCandidate } from '#main/model-runtime/builds'
import {
  logSlotContextDecision,
  memoryTierLaunchSettings,
  type SlotContextDecision,
} from '#main/model-runtime/context'
import {
  LLAMA_SYSTEM_MEMORY_MIN_GAIN,
  type LlamaDevice,
  readGgufSlidingWindow,
} from '#main/model-runtime/memory'
import type { LlamaLaunchConfig } from '#main/model-runtime/server'
import { createLogger } from '#main/node'
import type { WorkflowEndpointUpdate } from '#main/workflowWorker'
import type { MemoryMode, SharedServerParts } from './records.ts'

const logger = createLogger('[sharedLlamaServer]')

type GrowthOption = 'long-mode' | 'system-memory'

/** A model on a graphics card with memory of its own, which leaves room to grow elsewhere. */
interface GrowingModel {
  readonly modelPath: string
  readonly modelSizeMb: number
  readonly ramMb: number
  readonly projectorPath?: string | undefined
  readonly estimatedKBContextCostPerToken?: number | undefined
}

interface Server {
  readonly switchMemoryMode: (mode: MemoryMode) => Promise<WorkflowEndpointUpdate | null>
  readonly state: () => WorkflowEndpointUpdate | null
}

const vulkanOf = ({ candidates }: LlamaLaunchConfig): LlamaLaunchCandidate | undefined =>
  candidates.find(({ accelerator }) => accelerator === 'vulkan')

/** Finds more room for a conversation that has outgrown the graphics card. Each way is tried once for a model. */
export class WindowGrowth {
  readonly #parts: SharedServerParts
  readonly #server: Server
  readonly #tried = new Map<string, Set<GrowthOption>>()
  /** How far back models look, in tokens; 0 for those that look at everything, which gain nothing. */
  readonly #slidingWindows = new Map<string, number>()
  #model: GrowingModel | null = null
  #sharedDevice: LlamaDevice | null = null
  /** How the server ran on the graphics card, while it runs in the computer's own memory. */
  #savedConfig: LlamaLaunchConfig | null = null

  constructor(parts: SharedServerParts, server: Server) {
    this.#parts = parts
    this.#server = server
  }

  get isOnSystemMemory(): boolean {
    return this.#savedConfig !== null
  }

  get isPossible(): boolean {
    return this.#options.length > 0
  }

  /** Brings the server back to the graphics card, if it had left that. */
  takeSavedConfig(): LlamaLaunchConfig | null {
    const config = this.#savedConfig
    this.#savedConfig = null
    return config && { ...config, startFlavorId: config.candidates[0]?.flavorId }
  }

  /** The server was started with this model; null when there is nothing to gain. */
  follow(model: GrowingModel | null): void {
    this.#savedConfig = null
    this.#model = model
    this.#sharedDevice = null
    if (model) void this.#prepare(model)
  }

  async grow(): Promise<(WorkflowEndpointUpdate & { readonly grew: boolean }) | null> {
    const before = this.#parts.server.getActiveContextSize() ?? 0
    let state = this.#server.state()
    for (const option of this.#options) {
      const { modelPath = '' } = this.#parts.server.getLaunchConfig() ?? {}
      this.#tried.set(modelPath, new Set([...(this.#tried.get(modelPath) ?? []), option]))
      state =
        option === 'long-mode'
          ? await this.#server.switchMemoryMode('long')
          : await this.#tryOnSystemMemory(this.#parts.server.getActiveContextSize() ?? before)
      if (!state || state.slotContextSize > before) break
    }
    return state && { ...state, grew: state.slotContextSize > before }
  }

  get #options(): readonly GrowthOption[] {
    const config = this.#parts.server.getLaunchConfig()
    if (!config || this.isOnSystemMemory || this.#model?.modelPath !== config.modelPath) return []
    const tried = this.#tried.get(config.modelPath)
    const canLookBack = this.#slidingWindows.get(config.modelPath) !== 0
    const options: GrowthOption[] = []
    if (this.#parts.server.getMemoryMode() === 'standard' && canLookBack) options.push('long-mode')
    if (this.#sharedDevice && vulkanOf(config)) options.push('system-memory')
    return options.filter((option) => !tried?.has(option))
  }

  async #prepare(model: GrowingModel): Promise<void> {
    const { modelPath, ramMb } = model
    if (!this.#slidingWindows.has(modelPath))
      try {
        this.#slidingWindows.set(modelPath, await readGgufSlidingWindow(modelPath))
      } catch (error) {
        logger.warn(`Could not read the sliding window of ${modelPath}`, error)
      }
    const config = this.#parts.server.getLaunchConfig()
    const vulkan = config && vulkanOf(config)
    if (!vulkan) return
    const device = await this.#parts.pools.findSharedMemoryDevice(vulkan.serverBinaryPath, 'vulkan', ramMb)
    if (this.#model === model) this.#sharedDevice = device
  }

  /** Moves the server to a device that shares the computer's memory, and back when that holds no more. */
  async #tryOnSystemMemory(window: number): Promise<WorkflowEndpointUpdate | null> {
    const { server } = this.#parts
    const config = server.getLaunchConfig()
    const vulkan = config && vulkanOf(config)
    const [device, model] = [this.#sharedDevice, this.#model]
    if (!vulkan || !device || !model) return this.#server.state()
    const candidate = sharedMemoryVulkanCandidate(vulkan, device)
    const decision = await this.#decideOnSystemMemory(candidate, model)
    const needed = Math.ceil(window * LLAMA_SYSTEM_MEMORY_MIN_GAIN)
    if (decision.policy !== 'workflow-memory-pool' || decision.tokens < needed) {
      logger.info(
        `${device.id} on system memory would hold ${decision.tokens} tokens; staying on the discrete GPU (${window}), since that is under the ${needed} worth the slowdown`,
      )
      return this.#server.state()
    }
    const { flavorId } = server.getActiveBackendInfo()
    logger.info(
      `The discrete GPU holds ${window} tokens; moving to ${device.id} (${device.description}) on system memory for ${decision.tokens}`,
    )
    try {
      await this.#startOnSystemMemory(config, candidate, decision)
      const state = this.#server.state()
      if (state && !state.backendInfo.cpuFallback && state.slotContextSize > window) {
        this.#savedConfig = config
        logger.info(`${device.id} runs a ${state.slotContextSize}-token window on system memory; keeping it`)
        return state
      }
      logger.info(
        `${device.id} gave a ${state?.slotContextSize ?? 0}-token window; going back to the discrete GPU`,
      )
    } catch (error) {
      logger.warn(`${device.id} could not start on system memory; going back to the discrete GPU`, error)
    }
    return this.#goBack({ ...config, startFlavorId: flavorId })
  }

  async #decideOnSystemMemory(
    candidate: LlamaLaunchCandidate,
    model: GrowingModel,
  ): Promise<SlotContextDecision> {
    const { server, slotContexts } = this.#parts
    const decision = await slotContexts.resolveSlotContextDecision({
      ...model,
      candidate,
      workflowsEnabled: true,
      visionEnabled: model.projectorPath !== undefined,
      currentFootprintMb: Math.max(server.getEstimatedFootprintMb(), await server.measureHostMemoryMb()),
    })
    logSlotContextDecision(decision, 'AI Workflows on system memory')
    return decision
  }

  async #startOnSystemMemory(
    { modelPath, projectorPath, parallel, host, verbose, readyTimeoutMs }: LlamaLaunchConfig,
    candidate: LlamaLaunchCandidate,
    decision: SlotContextDecision,
  ): Promise<void> {
    await this.#parts.server.ensureStarted({
      modelPath,
      projectorPath,
      parallel,
      host,
      verbose,
      readyTimeoutMs,
      candidates: [candidate],
      contextSize: decision.tokens,
      ...memoryTierLaunchSettings(decision),
      memoryMode: 'long',
      startFlavorId: candidate.flavorId,
      trial: true,
    })
  }

  async #goBack(config: LlamaLaunchConfig): Promise<WorkflowEndpointUpdate | null> {
    try {
      await this.#parts.server.ensureStarted(config)
      return this.#server.state()
    } catch (error) {
      logger.error('Could not go back to the discrete GPU', error)
      return null
    }
  }
}
