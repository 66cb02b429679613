/** The memory that the model server works in, how much of it is free, and what a model takes. */
export { DeviceVram } from './device-vram.ts'
export { readGgufSlidingWindow, readGgufTensorSizes } from './gguf-header.ts'
export * from './limits.ts'
export type { LlamaDevice } from './llama-devices.ts'
export {
  type InferenceMemoryPool,
  isDiscreteGpu,
  leavesTablesMapped,
  MemoryPools,
} from './memory-pools.ts'
export { logMemoryReport } from './memory-report.ts'
export {
  compareMemoryTiers,
  describeMemoryTier,
  discreteGpuPromptCacheMib,
  estimateServerFootprintMb,
  formatMib,
  kvCacheScale,
  largestWindow,
  launchSettingsForTier,
  leastTokens,
  type MemoryTier,
  type MemoryTiering,
  selectMemoryTier,
  tierOf,
  tokensFor,
  windowBudgetMb,
} from './memory-tiers.ts'
export { type MemoryReading, readMemory } from './read-memory.ts'
