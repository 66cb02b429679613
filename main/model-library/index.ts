/** The models that there are for this computer, which of them runs, and their files. */
export { bringModel } from './bring-model.ts'
export { descriptorFromModelType } from './descriptors.ts'
export { LlamaBinaryManager } from './llama-binary-manager.ts'
export { ModelDownloadManager } from './model-download-manager.ts'
export { resolveProjectorPath } from './model-files.ts'
export { registerModelRequests } from './requests.ts'
export { registerStorageRequests } from './storage-requests.ts'
export { registerWorkflowModelRequests } from './workflow-requests.ts'
