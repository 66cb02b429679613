/**
 * What people have the assistant do at set times: their tasks, and the way to make one of a prompt.
 *
 * For others:
 * - `ScheduleButton`: beside a prompt that could also run later
 * - `useScheduledSessionLinks`, `useScheduledTaskOfSession`: which task a session of the history belongs to
 */
export { ScheduleButton } from './prompt/schedule-button.tsx'
export { scheduleRoutes } from './routes.ts'
export {
  scheduleSignOut,
  /** @public As below. */
  useRecentScheduledTasks,
  useScheduledSessionLinks,
  useScheduledTaskOfSession,
} from './scheduled-tasks-store.ts'
/** @public The first page shows those that come next. */
export { ScheduledTaskCard } from './tasks/scheduled-task-card.tsx'
