/** The assistant as the rest of the application sees it: its runs, its worker, and whoever follows them. */
export { buildAssistant } from './build-assistant.ts'
export { foldersOf } from './folders.ts'
export { buildImageInputCapability } from './image-input.ts'
export { RemoteWorkflows } from './remote-workflows.ts'
export { usageOfRun } from './usage-report.ts'
export { registerWorkflowRequests } from './window-requests.ts'
export type { WorkflowChannel } from './workflow-channel.ts'
export type { WorkflowEngine } from './workflow-engine.ts'
