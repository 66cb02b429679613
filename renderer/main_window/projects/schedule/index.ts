/**
 * What people have the assistant do at set times: their tasks, and the way to make one of a prompt.
 *
 * For others:
 * - `ScheduleButton`: beside a prompt that could also run later
 * - `useRecentScheduledTasks`, `ScheduledTaskCard`, `useTaskActions`: the tasks that come next, on another page
 * - `useScheduledSessionLinks`, `useScheduledTaskOfSession`: which task a session of the history belongs to
 */
export { ScheduleButton } from './prompt/schedule-button.tsx'
export { scheduleRoutes } from './routes.ts'
export {
  scheduleSignOut,
  useRecentScheduledTasks,
  useScheduledSessionLinks,
  useScheduledTaskOfSession,
} from './scheduled-tasks-store.ts'
export { taskPath } from './tasks/paths.ts'
export { ScheduledTaskCard } from './tasks/scheduled-task-card.tsx'
export { useTaskActions } from './tasks/use-task-actions.ts'
