/** Tasks that the assistant does at set times. */
export { ScheduleChannel } from './schedule-channel.ts'
export { ScheduledTaskNotifier } from './scheduled-task-notifier.ts'
export { ScheduledTasksService } from './scheduled-tasks-service.ts'
