/** Which models there are, and whether this computer can run the assistant. */
export { isWorkflowUnavailableForRam } from './capability.ts'
export { useModelsStore } from './models-store.ts'
