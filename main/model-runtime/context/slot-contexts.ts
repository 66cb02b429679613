import { stat } from 'node:fs/promises'
import {
  type KvCacheType,
  LLAMA_GPU_FIT_TARGET_MIB,
  LLAMA_SLOT_CONTEXT,
  LLAMA_SLOT_CONTEXT_MAX,
  MIN_WORKFLOW_RAM_MB,
} from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import {
  discreteGpuPromptCacheMib,
  type InferenceMemoryPool,
  isDiscreteGpu,
  LLAMA_CPU_MAX_CONTEXT,
  LLAMA_VISION_RESERVE_MIB,
  LLAMA_VISION_RUNTIME_MIB,
  LLAMA_WORKFLOW_MIN_CONTEXT,
  launchSettingsForTier,
  leavesTablesMapped,
  type MemoryPools,
  type MemoryReading,
  type MemoryTier,
  type MemoryTiering,
  readMemory,
  selectMemoryTier,
} from '../memory/index.ts'
import type { AiWorkflowsSignal } from './ai-workflows-signal.ts'
import {
  estimateSlotContextFromPool,
  resolveContextTokensPerRamGb,
  resolveSlotContextSize,
} from './context-estimates.ts'
import type { LastWindows } from './last-windows.ts'
import { lazyReadTensorMb } from './lazy-reads.ts'
import { type LastWindow, selectStickyMemoryTier, type WindowChange } from './sticky-tier.ts'

/** A model that is about to be started. */
export interface SlotContextRequest {
  /** The first that will be tried. */
  readonly candidate: LlamaLaunchCandidate
  readonly ramMb: number
  readonly modelSizeMb: number
  readonly modelPath?: string
  /** Without it, what was reported counts. */
  readonly workflowsEnabled?: boolean
  /** The model is to see pictures. */
  readonly visionEnabled?: boolean
  readonly projectorPath?: string | undefined
  readonly estimatedKBContextCostPerToken?: number | undefined
  /** What the running server holds and will give back. */
  readonly currentFootprintMb?: number
  readonly lastWindow?: LastWindow | null
  /** Instead of what is free now. */
  readonly memory?: MemoryReading
}

/** How large a window to start a model with, and why. */
export interface SlotContextDecision {
  readonly tokens: number
  /** What the size of the memory suggests for texts. */
  readonly baselineTokens: number
  readonly policy: 'low-ram' | 'ram-heuristic' | 'workflow-device-fit' | 'workflow-memory-pool'
  /** The server finds out itself how much the graphics card holds, at least this. */
  readonly fitMinTokens?: number
  readonly maxContextTokens?: number
  readonly poolEstimateTokens?: number
  readonly pool: InferenceMemoryPool
  /** Without what stays in the model's file. */
  readonly modelSizeMb: number
  readonly lazyReads: boolean
  readonly lazyReadMb: number
  readonly estimatedKBContextCostPerToken: number | undefined
  readonly visionReserveMb: number
  readonly reservedMb: number
  readonly footprintBudgetMb: number
  readonly kvBudgetMb: number
  readonly projectorReserveMiB?: number
  readonly promptCacheRamMiB?: number
  /** The window before anybody looked at what is free. */
  readonly capacityTokens?: number
  readonly memoryTier?: MemoryTier
  readonly tiering?: MemoryTiering
  readonly windowChange?: {
    readonly change: WindowChange | null
    readonly last: LastWindow | null
    readonly fresh: LastWindow
  }
}

/** The running server, as far as its window counts here. */
interface RunningServer {
  getActiveModelPath(): string | null
  getActiveContextSize(): number | null
  getActiveKvCacheTypes(): { readonly cacheTypeK: KvCacheType }
}

export interface SlotContextsOptions {
  readonly pools: MemoryPools
  readonly signal: AiWorkflowsSignal
  readonly lastWindows: LastWindows
  readonly platform: NodeJS.Platform
}

const noBudget = { reservedMb: 0, footprintBudgetMb: 0, kvBudgetMb: 0 }

/** What the model needs for pictures, by the size of that part's file. */
const projectorReserveMb = async (
  visionReserveMb: number,
  projectorPath: string | undefined,
): Promise<number> => {
  if (visionReserveMb === 0 || projectorPath === undefined) return visionReserveMb
  const file = await stat(projectorPath).catch(() => null)
  return file ? file.size / 1024 ** 2 + LLAMA_VISION_RUNTIME_MIB : visionReserveMb
}

/** Decides before a start how much of a conversation the model can hold. */
export class SlotContexts {
  readonly #options: SlotContextsOptions
  readonly lastWindows: LastWindows

  constructor(options: SlotContextsOptions) {
    this.#options = options
    this.lastWindows = options.lastWindows
  }

  /** Always comes to a decision: what can't be found out is replaced by a guess. */
  async resolveSlotContextDecision(request: SlotContextRequest): Promise<SlotContextDecision> {
    const capacity = await this.#resolveCapacity(request)
    const { pool, visionReserveMb, policy } = capacity
    const { ramMb, projectorPath, currentFootprintMb = 0, lastWindow = null } = request
    const projectorMb = await projectorReserveMb(visionReserveMb, projectorPath)
    const kvMibPerToken = 1024 / resolveContextTokensPerRamGb(request.estimatedKBContextCostPerToken)
    const reading = request.memory ?? readMemory(this.#options.platform)
    if (isDiscreteGpu(pool))
      return {
        ...capacity,
        ...(projectorMb > 0 && { projectorReserveMiB: Math.ceil(projectorMb) }),
        ...(policy === 'workflow-device-fit' && {
          promptCacheRamMiB: discreteGpuPromptCacheMib(reading, kvMibPerToken),
        }),
      }

    const maxTokens = capacity.maxContextTokens ?? capacity.tokens
    const isForWorkflows = policy === 'workflow-memory-pool'
    const tiering: MemoryTiering = {
      totalMb: Number.isFinite(ramMb) && ramMb > 0 ? ramMb : pool.totalMb,
      modelSizeMb: capacity.modelSizeMb,
      visionReserveMb: projectorMb,
      kvMibPerToken,
      maxTokens,
      minTokens: isForWorkflows ? LLAMA_WORKFLOW_MIN_CONTEXT : Math.min(LLAMA_SLOT_CONTEXT, maxTokens),
      ...(pool.kind === 'gpu' && { poolLimitMb: Math.max(0, pool.totalMb - LLAMA_GPU_FIT_TARGET_MIB) }),
    }
    const sized = { ...capacity, capacityTokens: capacity.tokens, tiering }
    if (!isForWorkflows) {
      const memoryTier = selectMemoryTier(tiering, reading, currentFootprintMb)
      return { ...sized, tokens: memoryTier.tokens, memoryTier }
    }
    const { tier, change, fresh } = selectStickyMemoryTier(tiering, reading, currentFootprintMb, lastWindow)
    return {
      ...sized,
      tokens: tier.tokens,
      memoryTier: tier,
      windowChange: {
        change,
        last: lastWindow,
        fresh: { tokens: fresh.tokens, cacheType: fresh.cacheTypeK },
      },
    }
  }

  /** Notes what the server has made of the decision; only a workflow's window is worth keeping. */
  async recordLaunchedWindow(
    { policy }: SlotContextDecision,
    modelPath: string,
    server: RunningServer,
  ): Promise<void> {
    const tokens = server.getActiveContextSize()
    if (policy !== 'workflow-memory-pool' || server.getActiveModelPath() !== modelPath || !tokens) return
    await this.lastWindows.set(modelPath, { tokens, cacheType: server.getActiveKvCacheTypes().cacheTypeK })
  }

  /** The window by the size of the memory alone. */
  async #resolveCapacity(request: SlotContextRequest): Promise<SlotContextDecision> {
    const { candidate, ramMb, modelPath, estimatedKBContextCostPerToken } = request
    const { pools, signal, platform } = this.#options
    const visionReserveMb = request.visionEnabled ? LLAMA_VISION_RESERVE_MIB : 0
    const baselineTokens = resolveSlotContextSize(
      candidate.accelerator,
      ramMb,
      request.modelSizeMb + visionReserveMb,
      estimatedKBContextCostPerToken,
    )
    const pool = await pools.detectInferenceMemoryPool(candidate, ramMb)
    const isMapped = leavesTablesMapped(pool)
    const lazyReadMb = isMapped && modelPath !== undefined ? await lazyReadTensorMb(modelPath) : 0
    const modelSizeMb = Math.max(0, request.modelSizeMb - lazyReadMb)
    const common = {
      baselineTokens,
      pool,
      modelSizeMb,
      lazyReads: isMapped && platform !== 'darwin',
      lazyReadMb,
      estimatedKBContextCostPerToken,
      visionReserveMb,
      ...noBudget,
    }

    const isLowRam = ramMb > 0 && ramMb < MIN_WORKFLOW_RAM_MB
    if (isLowRam || !(request.workflowsEnabled ?? signal.areAiWorkflowsEnabled()))
      return { ...common, tokens: baselineTokens, policy: isLowRam ? 'low-ram' : 'ram-heuristic' }
    const atLeast = (tokens: number) => Math.max(LLAMA_WORKFLOW_MIN_CONTEXT, tokens)
    if (isDiscreteGpu(pool))
      return {
        ...common,
        tokens: Math.min(LLAMA_CPU_MAX_CONTEXT, atLeast(baselineTokens)),
        policy: 'workflow-device-fit',
        fitMinTokens: LLAMA_WORKFLOW_MIN_CONTEXT,
      }
    const { tokens, estimatedTokens, ...budget } = estimateSlotContextFromPool(
      pool,
      modelSizeMb,
      estimatedKBContextCostPerToken,
      visionReserveMb,
    )
    const maxContextTokens = pool.kind === 'system' ? LLAMA_CPU_MAX_CONTEXT : LLAMA_SLOT_CONTEXT_MAX
    return {
      ...common,
      ...budget,
      tokens: Math.min(maxContextTokens, atLeast(tokens)),
      policy: 'workflow-memory-pool',
      maxContextTokens,
      poolEstimateTokens: estimatedTokens,
    }
  }
}

/** What the server is started with; the window of the memory's tier holds. */
export const memoryTierLaunchSettings = (decision: SlotContextDecision) => {
  const { memoryTier, tiering, promptCacheRamMiB, projectorReserveMiB, lazyReads } = decision
  return {
    ...(memoryTier && tiering && launchSettingsForTier(memoryTier, tiering)),
    ...(promptCacheRamMiB !== undefined && { promptCacheRamMiB }),
    ...(projectorReserveMiB !== undefined && { projectorReserveMiB }),
    lazyReads,
  }
}
