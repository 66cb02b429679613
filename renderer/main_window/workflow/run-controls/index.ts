/** Small controls that stand around a run. */
export { ActiveSkillsAndTools } from './active-skills-and-tools.tsx'
export { ContextUsageRing, ContextUsageStopRow } from './context-usage.tsx'
export { WorkflowFeedbackRow } from './feedback-row.tsx'
export { FieldSendsGoals, useFieldStopsRun } from './use-field-stops-run.ts'
