/** Gives the assistant something to do, and keeps this window in step with what becomes of it. */
export { useWorkflowIpcListener } from './follow-run.ts'
export {
  isRunAtWork,
  retryLastWorkflow,
  startWorkflowContinuation,
  startWorkflowFromGoal,
  startWorkflowFromHistorySession,
  workflowSignOut,
} from './start.ts'
export { clearAutomateThread, hydratePanelFromHistorySession } from './thread.ts'
export { useWorkflowImageInputCapability } from './use-image-input-capability.ts'
export { useWorkflowLifecycle } from './use-workflow-lifecycle.ts'
