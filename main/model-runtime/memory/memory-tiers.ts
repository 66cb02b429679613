import type { KvCacheType } from '#shared/models'
import {
  LLAMA_COMPUTE_RESERVE_MIB,
  LLAMA_CONTEXT_STEP_TOKENS,
  LLAMA_HEADROOM_RESERVE_MIB,
  LLAMA_KV_CACHE_BITS,
  LLAMA_MEMORY_KV_TYPES,
  LLAMA_PROMPT_CACHE_SMALL_STATES_MIB,
  LLAMA_PROMPT_CACHE_TOKENS,
} from './limits.ts'
import type { MemoryReading } from './read-memory.ts'

/** What a window is sized from. */
export interface MemoryTiering {
  readonly totalMb: number
  readonly modelSizeMb: number
  readonly visionReserveMb: number
  /** With the plain cache. */
  readonly kvMibPerToken: number
  readonly maxTokens: number
  readonly minTokens: number
  /** The most that the server may take of a graphics card. */
  readonly poolLimitMb?: number
}

/** A window, and what it takes. */
export interface MemoryTier {
  readonly cacheTypeK: KvCacheType
  readonly cacheTypeV: KvCacheType
  readonly tokens: number
  /** What the server will hold. */
  readonly footprintMb: number
  readonly reading: MemoryReading
  /** What the running server gives back. */
  readonly currentFootprintMb: number
  readonly reserveMb: number
  readonly budgetMb: number
  readonly fits: boolean
}

const lastType = LLAMA_MEMORY_KV_TYPES.at(-1) ?? 'f16'

/** The size of a cache beside the plain one. */
export const kvCacheScale = (typeK: KvCacheType, typeV: KvCacheType): number =>
  (LLAMA_KV_CACHE_BITS[typeK] + LLAMA_KV_CACHE_BITS[typeV]) / (2 * LLAMA_KV_CACHE_BITS.f16)

/** What the server may use to remember earlier conversations. */
export const promptCacheMib = (
  kvMibPerToken: number,
  tokens: number,
  typeK: KvCacheType,
  typeV: KvCacheType,
): number =>
  Math.ceil(
    Math.min(tokens, LLAMA_PROMPT_CACHE_TOKENS) * kvMibPerToken * kvCacheScale(typeK, typeV) +
      LLAMA_PROMPT_CACHE_SMALL_STATES_MIB,
  )

/** The same for a model on a graphics card with memory of its own: as much as the computer can spare. */
export const discreteGpuPromptCacheMib = ({ availableMb }: MemoryReading, kvMibPerToken: number): number =>
  Math.max(
    0,
    Math.min(
      promptCacheMib(kvMibPerToken, LLAMA_PROMPT_CACHE_TOKENS, 'f16', 'f16'),
      Math.floor(availableMb - LLAMA_HEADROOM_RESERVE_MIB),
    ),
  )

const fixedMb = ({ modelSizeMb, visionReserveMb }: MemoryTiering): number =>
  modelSizeMb + visionReserveMb + LLAMA_COMPUTE_RESERVE_MIB

export const estimateServerFootprintMb = (
  tiering: MemoryTiering,
  tokens: number,
  typeK: KvCacheType,
  typeV: KvCacheType,
): number =>
  fixedMb(tiering) +
  promptCacheMib(tiering.kvMibPerToken, tokens, typeK, typeV) +
  tokens * tiering.kvMibPerToken * kvCacheScale(typeK, typeV)

/** The tokens that fit into so much memory: the maximum, or else whole steps. */
export const tokensFor = (
  budgetMb: number,
  kvMibPerToken: number,
  type: KvCacheType,
  maxTokens: number,
): number => {
  const tokens = Math.floor(budgetMb / (kvMibPerToken * kvCacheScale(type, type)))
  if (tokens >= maxTokens) return maxTokens
  return Math.max(0, Math.floor(tokens / LLAMA_CONTEXT_STEP_TOKENS) * LLAMA_CONTEXT_STEP_TOKENS)
}

/** What is left for the window. All that the server may remember is counted, also for a smaller window. */
export const windowBudgetMb = (tiering: MemoryTiering, budgetMb: number, type: KvCacheType): number => {
  const { kvMibPerToken, maxTokens, poolLimitMb = Number.POSITIVE_INFINITY } = tiering
  const promptCache = promptCacheMib(kvMibPerToken, maxTokens, type, type)
  return Math.min(budgetMb - promptCache, poolLimitMb) - fixedMb(tiering)
}

/** The first type with the largest window. */
export const largestWindow = (
  maxTokens: number,
  tokensWith: (type: KvCacheType) => number,
): { readonly type: KvCacheType; readonly tokens: number } => {
  let best = { type: lastType, tokens: 0 }
  for (const type of LLAMA_MEMORY_KV_TYPES) {
    const tokens = tokensWith(type)
    if (tokens > best.tokens) best = { type, tokens }
    if (best.tokens >= maxTokens) break
  }
  return best
}

export const leastTokens = ({ minTokens, maxTokens }: MemoryTiering): number => Math.min(minTokens, maxTokens)

/** Describes a window of this size, whether or not there is room for it. */
export const tierOf = (
  tiering: MemoryTiering,
  { type, tokens }: { readonly type: KvCacheType; readonly tokens: number },
  memory: Pick<MemoryTier, 'reading' | 'currentFootprintMb' | 'budgetMb' | 'fits'>,
): MemoryTier => ({
  ...memory,
  cacheTypeK: type,
  cacheTypeV: type,
  tokens,
  footprintMb: estimateServerFootprintMb(tiering, tokens, type, type),
  reserveMb: LLAMA_HEADROOM_RESERVE_MIB,
})

/** The largest window that leaves other programs their room. What the running server holds will be free. */
export const selectMemoryTier = (
  tiering: MemoryTiering,
  reading: MemoryReading,
  currentFootprintMb = 0,
  extraReserveMb = 0,
): MemoryTier => {
  const budgetMb = reading.availableMb + currentFootprintMb - LLAMA_HEADROOM_RESERVE_MIB - extraReserveMb
  const { kvMibPerToken, maxTokens } = tiering
  const best = largestWindow(maxTokens, (type) =>
    tokensFor(windowBudgetMb(tiering, budgetMb, type), kvMibPerToken, type, maxTokens),
  )
  const least = leastTokens(tiering)
  const fits = best.tokens >= least
  const memory = { reading, currentFootprintMb, budgetMb, fits }
  return tierOf(tiering, fits ? best : { type: lastType, tokens: least }, memory)
}

/** What the server is started with to have this window. */
export const launchSettingsForTier = (
  { tokens, cacheTypeK, cacheTypeV }: MemoryTier,
  memoryTiering: MemoryTiering,
) => ({
  contextSize: tokens,
  cacheTypeK,
  cacheTypeV,
  promptCacheRamMiB: promptCacheMib(memoryTiering.kvMibPerToken, tokens, cacheTypeK, cacheTypeV),
  memoryTiering,
})

export const formatMib = (mib: number): string => `${Math.round(mib)} MiB`

export const describeMemoryTier = (tier: MemoryTier): string => {
  const { reading, currentFootprintMb, reserveMb, budgetMb } = tier
  const excuse = tier.fits ? '' : ' — over budget, but it is the smallest window'
  return `KV ${tier.cacheTypeK}, ${tier.tokens} tokens, ~${formatMib(tier.footprintMb)} with the prompt cache${excuse}: ${formatMib(reading.availableMb)} available + ${formatMib(currentFootprintMb)} held by the running server - ${formatMib(reserveMb)} buffer = ${formatMib(budgetMb)} for the server`
}

type Window = Pick<MemoryTier, 'tokens' | 'cacheTypeK'>

/** Positive when the first is the larger one. */
export const compareMemoryTiers = (a: Window, b: Window): number =>
  a.tokens - b.tokens || LLAMA_KV_CACHE_BITS[a.cacheTypeK] - LLAMA_KV_CACHE_BITS[b.cacheTypeK]
