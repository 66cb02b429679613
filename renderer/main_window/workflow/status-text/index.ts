/** What a run is doing, in a line of words. */
export { useWorkflowStatusText } from './use-workflow-status-text.ts'
