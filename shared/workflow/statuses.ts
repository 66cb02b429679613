/** A run with one of these statuses is at work: it neither waits for somebody nor has ended. */
export const WORKFLOW_RUNNING_STATUSES = [
  'planning',
  'thinking',
  'executing-start',
  'executing-progress',
  'executing-complete',
  'executing-org-block',
  'executing-destructive-block',
  'executing-type-focus-block',
  'executing-permission-block',
] as const

/** Stands in the place of a run's id when the worker itself is meant, not a run. */
export const WORKFLOW_PROCESS_REQUEST_ID = 'workflow-process'
