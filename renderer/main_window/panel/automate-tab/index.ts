/** The panel's side of the assistant: its conversation, and a line that speaks of it elsewhere. */
export { AutomateTab } from './automate-tab.tsx'
export { WorkflowStatusBanner } from './workflow-status-banner.tsx'
