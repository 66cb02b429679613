/** One run of the assistant, from the request for it to its end. */
export { type RunFollower, type WorkflowEvent, WorkflowEvents } from './run-events.ts'
export { type RunReport, type RunStatus, WorkflowRun } from './workflow-run.ts'
