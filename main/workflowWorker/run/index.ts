/** One goal of the person, and the conversation that it belongs to. */

export { AgentConversation } from './agent-conversation.ts'
export { AgentRun } from './agent-run.ts'
export { ContextWindow } from './context-window.ts'
export { blockedControlsOf, describeSkills } from './describe-skills.ts'
export { HostLink } from './host-link.ts'
export { measure } from './run-metrics.ts'
