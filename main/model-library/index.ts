/** The models that there are for this computer, which of them runs, and their files. */
export { bringModel } from './bring-model.ts'
export { ModelDownloadManager } from './model-download-manager.ts'
export { registerModelRequests } from './requests.ts'
