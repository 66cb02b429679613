import type { GenAIModelConfig } from '#shared/cloud'
import type { ModelRecommendation } from '#shared/ipc'
import { LLAMA_GPU_FIT_TARGET_MIB, LLAMA_SLOT_CONTEXT_MAX } from '#shared/models'
import {
  type InferenceMemoryPool,
  isDiscreteGpu,
  LLAMA_COMPUTE_RESERVE_MIB,
  LLAMA_CPU_MAX_CONTEXT,
  LLAMA_DISCRETE_GPU_FIT_TARGET_MIB,
  LLAMA_VISION_RESERVE_MIB,
  LLAMA_WORKFLOW_MIN_CONTEXT,
  largestWindow,
  type MemoryReading,
  selectMemoryTier,
  tokensFor,
} from '../memory/index.ts'

/** A model of the catalogue, measured where its files are here. */
export interface MeasuredModel extends GenAIModelConfig {
  readonly localSizes?: { readonly modelSizeMb: number; readonly visionMb: number } | null
}

export interface RecommendationContext {
  readonly pool: Pick<InferenceMemoryPool, 'kind' | 'unified' | 'totalMb'>
  /** Of the computer. */
  readonly totalMb: number
  readonly reading: MemoryReading
  readonly currentFootprintMb: number
}

/** Holds a long working day's conversation. */
const LONG_CONTEXT_TOKENS = 100_001

type Window = Pick<ModelRecommendation, 'tokens' | 'cacheType' | 'fits'>

/** How much the model could hold here; null when too little is known of it. */
const windowOf = (
  model: MeasuredModel,
  leastTokens: number,
  { pool, totalMb, reading, currentFootprintMb }: RecommendationContext,
): Window | null => {
  const { fileSizeMb, estimatedKBContextCostPerToken, maxContextTokens, localSizes } = model
  if (!fileSizeMb || !estimatedKBContextCostPerToken) return null
  const maxTokens = Math.min(
    maxContextTokens && maxContextTokens > 0 ? maxContextTokens : LLAMA_SLOT_CONTEXT_MAX,
    pool.kind === 'system' ? LLAMA_CPU_MAX_CONTEXT : LLAMA_SLOT_CONTEXT_MAX,
  )
  const minTokens = Math.min(leastTokens, maxTokens)
  const kvMibPerToken = estimatedKBContextCostPerToken / 1024
  const seesPictures = model.supportsVisionInput || model.visionProjectorFileUrl
  const modelSizeMb = localSizes?.modelSizeMb ?? fileSizeMb
  const visionReserveMb = localSizes?.visionMb ?? (seesPictures ? LLAMA_VISION_RESERVE_MIB : 0)

  if (isDiscreteGpu(pool)) {
    const fixedMb = modelSizeMb + visionReserveMb + LLAMA_COMPUTE_RESERVE_MIB
    const budgetMb = pool.totalMb - LLAMA_DISCRETE_GPU_FIT_TARGET_MIB - fixedMb
    const { tokens, type } = largestWindow(maxTokens, (cacheType) =>
      tokensFor(budgetMb, kvMibPerToken, cacheType, maxTokens),
    )
    return { tokens, cacheType: type, fits: tokens > 0 && tokens >= minTokens }
  }
  const poolLimitMb = pool.totalMb - LLAMA_GPU_FIT_TARGET_MIB
  const tiering = { totalMb, modelSizeMb, visionReserveMb, kvMibPerToken, maxTokens, minTokens }
  const { tokens, cacheTypeK, fits } = selectMemoryTier(
    { ...tiering, ...(pool.kind === 'gpu' && { poolLimitMb }) },
    reading,
    currentFootprintMb,
  )
  return { tokens, cacheType: cacheTypeK, fits }
}

interface Fit {
  readonly model: MeasuredModel
  readonly window: Window
}

const bySize = (a: Fit, b: Fit): number => (b.model.fileSizeMb ?? 0) - (a.model.fileSizeMb ?? 0)
const byWindow = (a: Fit, b: Fit): number => b.window.tokens - a.window.tokens

/** The best of a family: the largest that can hold long work, or else the one that holds most. */
const bestOf = (models: readonly MeasuredModel[], context: RecommendationContext): Fit | undefined => {
  const fitting = (leastTokens: number): readonly Fit[] =>
    models.flatMap((model) => {
      const window = windowOf(model, leastTokens, context)
      return window?.fits ? { model, window } : []
    })
  const [best] = [...fitting(LONG_CONTEXT_TOKENS)].sort(bySize)
  if (best) return best
  return [...fitting(LLAMA_WORKFLOW_MIN_CONTEXT)].sort((a, b) => byWindow(a, b) || bySize(a, b))[0]
}

/** The model of each family that suits this computer best; none of a family that needs more than there is. */
export const recommendModelPerFamily = (
  models: readonly MeasuredModel[],
  context: RecommendationContext,
): readonly ModelRecommendation[] => {
  const familyOf = ({ modelFamily }: MeasuredModel) => modelFamily ?? ''
  const families = new Set(models.map(familyOf))
  return [...families].flatMap((modelFamily) => {
    const usable = models.filter(
      (model) => familyOf(model) === modelFamily && !model.isDisabled && model.isAvailableForDevice !== false,
    )
    const best = bestOf(usable, context)
    return best ? { name: best.model.name, modelFamily, ...best.window } : []
  })
}
