import type { Attachment } from '#shared/files'

/** The time of a day, on the clock of this computer. */
export interface TimeOfDay {
  readonly hour: number
  readonly minute: number
}

export const SCHEDULE_FREQUENCIES = ['minutely', 'hourly', 'daily', 'weekly', 'monthly'] as const
export type ScheduleFrequency = (typeof SCHEDULE_FREQUENCIES)[number]

/** How a series repeats. */
export interface ScheduleRecurrence {
  readonly frequency: ScheduleFrequency
  /** Every so many units. */
  readonly interval: number
  /** For days, weeks and months. Without it the series keeps the time of its start. */
  readonly timeOfDay?: TimeOfDay
  /** For weeks: from 0, a Sunday, to 6. Without any the series keeps the weekday of its start. */
  readonly daysOfWeek?: readonly number[]
  /** For months: from 1 to 31. Without it the series keeps the day of its start. */
  readonly dayOfMonth?: number
}

interface OnceSchedule {
  readonly kind: 'once'
  readonly runAt: number
}

export interface RecurringSchedule {
  readonly kind: 'recurring'
  readonly startAt: number
  /** The last moment at which it may run. */
  readonly endAt?: number
  readonly recurrence: ScheduleRecurrence
}

/** When a task runs. Every moment is in milliseconds since 1970. */
export type ScheduleSpec = OnceSchedule | RecurringSchedule

/** What each run begins with, as the panel's composer would have it. */
export interface ScheduledTaskInput {
  readonly goal: string
  readonly context: {
    readonly source: 'highlighted' | 'clipboard' | 'other'
    readonly customText?: string
  } | null
  readonly attachments: readonly Attachment[]
  readonly selectedSkillIds: readonly string[]
  readonly selectedMcpServerIds: readonly string[]
  /** The panel's mode in which it was scheduled. */
  readonly mode: string
  /** Parts of the goal that were pasted: somebody else may have written those. */
  readonly pastedTexts?: readonly string[]
}

/** How a run that somebody started ended. */
export type ScheduledRunOutcome = 'success' | 'failed' | 'interrupted'
export type ScheduledRunStatus = ScheduledRunOutcome | 'running' | 'missed'

/** What became of a run that was missed or interrupted. */
export type ScheduledRunResolution = 'reschedule' | 'ignore' | 'rerun'

export interface ScheduledTaskRun {
  readonly id: string
  /** The time of the schedule to which it belongs. */
  readonly scheduledFor: number
  /** When it started, or was found missed. */
  readonly firedAt: number
  readonly status: ScheduledRunStatus
  /** Its session of the history. */
  readonly sessionId?: string
  readonly error?: string
  readonly resolution?: ScheduledRunResolution
}

/** Something that the assistant does at a time that somebody has chosen. */
export interface ScheduledTask {
  readonly id: string
  /** Missing when nobody was signed in. */
  readonly userId?: string
  readonly name: string
  readonly createdAt: number
  readonly updatedAt: number
  /** False while it is paused. */
  readonly enabled: boolean
  readonly input: ScheduledTaskInput
  readonly schedule: ScheduleSpec
  /** From when to when a series of days goes, as the clocks showed it where it was scheduled, as if that were UTC. */
  readonly chosenDates?: Pick<RecurringSchedule, 'startAt' | 'endAt'> | undefined
  /** Null when nothing is left of the schedule. */
  readonly nextRunAt: number | null
  /** A missed run for which the person hasn't decided yet. */
  readonly pendingMissed: { readonly scheduledFor: number; readonly detectedAt: number } | null
  readonly lastRunAt?: number
  readonly lastRunStatus?: ScheduledRunStatus
  readonly lastRunSessionId?: string
  /** Newest first, no more than `SCHEDULED_TASK_RUN_LOG_LIMIT`. */
  readonly runs: readonly ScheduledTaskRun[]
}

export type ScheduledTaskFilter = 'all' | 'enabled' | 'paused' | 'missed'

export interface ScheduledTaskQuery {
  readonly offset: number
  readonly limit: number
  readonly query?: string
  readonly filter?: ScheduledTaskFilter
}

export interface ScheduledTaskPage {
  readonly items: readonly ScheduledTask[]
  /** How many there are on all pages. */
  readonly total: number
  readonly offset: number
  readonly limit: number
}

/** The task to which a session of the history belongs. */
export interface ScheduledSessionLink {
  readonly taskId: string
  readonly taskName: string
  readonly recurring: boolean
}

export interface ScheduledTaskCreation {
  /** Without one the task is called after its prompt. */
  readonly name?: string
  readonly enabled?: boolean
  readonly input: ScheduledTaskInput
  readonly schedule: ScheduleSpec
}

export interface ScheduledTaskChange extends Partial<ScheduledTaskCreation> {
  readonly id: string
}

/** A run that the panel is to start. */
export interface ScheduledRunRequest {
  readonly taskId: string
  readonly runId: string
  /** Of the task. */
  readonly name: string
  readonly input: ScheduledTaskInput
}

export interface ScheduledRunRefusal {
  readonly runId: string
  /** Something else is at work, which may soon be over; or this computer can't do it. */
  readonly reason: 'busy' | 'notStarted'
}

export interface ScheduledRunSession {
  readonly taskId: string
  readonly runId: string
  readonly sessionId: string
}

export interface ScheduledRunResult {
  readonly taskId: string
  readonly runId: string
  readonly status: ScheduledRunOutcome
  /** Null when the history has kept nothing of it. */
  readonly sessionId?: string | null
  readonly error?: string
}
