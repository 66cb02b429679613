/** Where a run of a workflow stands. */
export const WORKFLOW_STATUSES = [
  /** The worker is ready and waits for a run. */
  'idle',
  /** Model, server or worker are being started. */
  'initializing',
  'planning',
  'thinking',
  'executing-start',
  'executing-progress',
  'executing-complete',
  'executing-org-block',
  'executing-destructive-block',
  'executing-type-focus-block',
  'executing-permission-block',
  /** For an answer, an approval or a tool that somebody else carries out. */
  'waitingForUser',
  'completed',
  'failed',
  'canceled',
  /** The worker has ended. */
  'terminated',
] as const

export type WorkflowStatus = (typeof WORKFLOW_STATUSES)[number]

export const WORKFLOW_STEP_END_STATUSES = ['executing-complete'] as const

/** A tool was refused, or held back for the person's sake. */
export const WORKFLOW_BLOCK_STATUSES = [
  'executing-org-block',
  'executing-destructive-block',
  'executing-type-focus-block',
  'executing-permission-block',
] as const

export type WorkflowBlockStatus = (typeof WORKFLOW_BLOCK_STATUSES)[number]

/** A run with one of these statuses is at work: it neither waits for somebody nor has ended. */
export const WORKFLOW_RUNNING_STATUSES = [
  'planning',
  'thinking',
  'executing-start',
  'executing-progress',
  ...WORKFLOW_STEP_END_STATUSES,
  ...WORKFLOW_BLOCK_STATUSES,
] as const

export const WORKFLOW_ACTIVE_STATUSES = [
  'initializing',
  ...WORKFLOW_RUNNING_STATUSES,
  'waitingForUser',
] as const

export const WORKFLOW_RUN_ENDED_STATUSES = ['completed', 'failed', 'canceled'] as const

export const WORKFLOW_TERMINAL_STATUSES = [...WORKFLOW_RUN_ENDED_STATUSES, 'terminated'] as const

/** Whether a status is one of a group, whatever either is typed as. */
export const isOneOfStatuses = <Member extends WorkflowStatus>(
  group: readonly Member[],
  status: string | undefined,
): status is Member => (group as readonly (string | undefined)[]).includes(status)

/** Stands in the place of a run's id when the worker itself is meant, not a run. */
export const WORKFLOW_PROCESS_REQUEST_ID = 'workflow-process'
