import type { WorkflowCapability } from '#shared/models'

/** Whether this computer has too little memory for workflows. What isn't known yet holds nobody back. */
export const isWorkflowUnavailableForRam = (capability: WorkflowCapability | null): boolean =>
  capability?.supported === false && capability.code === 'insufficient-ram'
