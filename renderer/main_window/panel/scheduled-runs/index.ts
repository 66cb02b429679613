/** What the panel does for the schedule. */
export { useScheduledTaskRunner } from './use-scheduled-task-runner.ts'
