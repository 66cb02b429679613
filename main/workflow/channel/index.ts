/** The assistant as the rest of the application sees it: its runs, its worker, and whoever follows them. */
export { buildImageInputCapability } from './image-input.ts'
export { RemoteWorkflows } from './remote-workflows.ts'
export { usageOfRun } from './usage-report.ts'
export { registerWorkflowRequests } from './window-requests.ts'
export { WorkflowChannel } from './workflow-channel.ts'
export { WorkflowEngine } from './workflow-engine.ts'
