/** The builds of the model server: which suit this computer, where they are, and how they fared. */
export {
  FlavorFailures,
  getGpuDriverKey,
  getRequiredMacOSVersion,
  isGpuDriverCrash,
  isLoadCrashMessage,
} from './failures.ts'
export { findExe } from './find-exe.ts'
export { LLAMA_SERVER_EXE, LlamaBuilds, sharedMemoryVulkanCandidate } from './llama-builds.ts'
export { assessLoadNotices, LoadHistory } from './load-history.ts'
export type { GpuVendors, LlamaLaunchCandidate } from './records.ts'
export { type BuildPlaces, ServerBuilds } from './server-builds.ts'
export { LLAMA_VULKAN_SAFE_ENV } from './vulkan.ts'
