/** One goal of the person, and the conversation that it belongs to. */
export { ContextWindow } from './context-window.ts'
export { Conversation } from './conversation.ts'
export { blockedControlsOf, describeSkills } from './describe-skills.ts'
export { HostLink } from './host-link.ts'
export { measure } from './run-metrics.ts'
export { WorkflowRun } from './workflow-run.ts'
