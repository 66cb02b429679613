import type {
  ScheduledRunRefusal,
  ScheduledRunRequest,
  ScheduledSessionLink,
  ScheduledTask,
  ScheduledTaskChange,
  ScheduledTaskCreation,
  ScheduledTaskPage,
  ScheduledTaskQuery,
  ScheduleOverlap,
  ScheduleSpec,
} from '#shared/schedule'

/** All of them concern the tasks of the user who is signed in now. */
interface ScheduleRequests {
  'scheduled-tasks-page': (query: ScheduledTaskQuery) => ScheduledTaskPage
  'scheduled-tasks-get': (id: string) => ScheduledTask | null
  'scheduled-tasks-of-session': (sessionId: string) => ScheduledSessionLink | null
  /** By the ids of the history's sessions. */
  'scheduled-tasks-session-links': () => Readonly<Record<string, ScheduledSessionLink>>
  'scheduled-tasks-create': (creation: ScheduledTaskCreation) => ScheduledTask
  'scheduled-tasks-update': (change: ScheduledTaskChange) => ScheduledTask | null
  'scheduled-tasks-set-enabled': (id: string, enabled: boolean) => void
  'scheduled-tasks-delete': (id: string) => void
  /** The run id names one that was missed or interrupted, which this one makes up for. */
  'scheduled-tasks-run-now': (id: string, runId?: string) => { readonly started: boolean }
  'scheduled-tasks-ignore-missed': (id: string, runId?: string) => void
  'scheduled-tasks-ignore-interrupted': (id: string, runId: string) => void
  /** Leaves out the task of which this is the new schedule. */
  'scheduled-tasks-overlap': (schedule: ScheduleSpec, editedTaskId?: string) => ScheduleOverlap | null
}

interface ScheduleMessagesToMain {
  /** The panel takes scheduled runs from now on. */
  'workflow-runner-ready': () => void
  /** The panel could not begin the run that it was given. */
  'scheduled-run-refused': (refusal: ScheduledRunRefusal) => void
}

interface ScheduleMessagesToMainWindow {
  /** Who shows them lists them again. */
  'scheduled-tasks-changed': () => void
}

interface ScheduleMessagesToPanel {
  'workflow-run-scheduled': (run: ScheduledRunRequest) => void
}

export interface ScheduleChannels {
  requests: ScheduleRequests
  toMain: ScheduleMessagesToMain
  toMainWindow: ScheduleMessagesToMainWindow
  toPanel: ScheduleMessagesToPanel
}
