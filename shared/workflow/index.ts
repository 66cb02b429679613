/** The words in which every process speaks of the runs of AI workflows. */
export { WORKFLOW_PROCESS_REQUEST_ID, WORKFLOW_RUNNING_STATUSES } from './statuses.ts'
