import type { KvCacheType } from '#shared/models'
import {
  compareMemoryTiers,
  kvCacheScale,
  LLAMA_WINDOW_GROW_MARGIN_MIB,
  leastTokens,
  type MemoryReading,
  type MemoryTier,
  type MemoryTiering,
  selectMemoryTier,
  tierOf,
  windowBudgetMb,
} from '../memory/index.ts'

/** The window that a model was last started with. */
export interface LastWindow {
  readonly tokens: number
  readonly cacheType: KvCacheType
}

export type WindowChange = 'kept' | 'grew' | 'caught-up' | 'shrank'

export interface StickyTier {
  readonly tier: MemoryTier
  /** Null without a last window. */
  readonly change: WindowChange | null
  /** What would be chosen without a last window. */
  readonly fresh: MemoryTier
}

/** Keeps a model's last window while it fits, so that what the server has put aside stays of use. */
export const selectStickyMemoryTier = (
  tiering: MemoryTiering,
  reading: MemoryReading,
  currentFootprintMb: number,
  last: LastWindow | null,
): StickyTier => {
  const fresh = selectMemoryTier(tiering, reading, currentFootprintMb)
  // A window that was too small to work with isn't worth keeping.
  if (!last || last.tokens < leastTokens(tiering)) return { tier: fresh, change: null, fresh }

  const { tokens, cacheType: type } = last
  const neededMb = tokens * tiering.kvMibPerToken * kvCacheScale(type, type)
  if (tokens > tiering.maxTokens || neededMb > windowBudgetMb(tiering, fresh.budgetMb, type))
    return { tier: fresh, change: 'shrank', fresh }

  const isLarger = compareMemoryTiers(fresh, { tokens, cacheTypeK: type }) > 0
  const careful = selectMemoryTier(tiering, reading, currentFootprintMb, LLAMA_WINDOW_GROW_MARGIN_MIB)
  if (isLarger && careful.fits && compareMemoryTiers(careful, fresh) === 0)
    return { tier: fresh, change: 'grew', fresh }
  if (fresh.tokens >= 2 * tokens) return { tier: fresh, change: 'caught-up', fresh }
  return { tier: tierOf(tiering, { type, tokens }, fresh), change: 'kept', fresh }
}
