export type { GpuVendors, LlamaBuilds, LlamaLaunchCandidate } from './records.ts'
