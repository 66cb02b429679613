/** What this computer has for models to run on. */
export { detectDeviceCapabilities } from './capabilities.ts'
export { type Gpu, type GpuReader, readGpus } from './gpus.ts'
export { checkWorkflowCapability, workflowCapabilityOf } from './workflow-capability.ts'
