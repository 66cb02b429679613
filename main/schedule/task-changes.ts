import { createUUID } from '#shared/lib'
import { SCHEDULED_TASK_RUN_LOG_LIMIT } from '#shared/limits'
import {
  nextOccurrence,
  nextRunAfterFire,
  type ScheduledRunResolution,
  type ScheduledTask,
  type ScheduledTaskRun,
  type ScheduleSpec,
} from '#shared/schedule'
import { withChosenDates } from './chosen-dates.ts'

type Runs = ScheduledTask['runs']

export const newRunId = (): string => `scheduled_run_${createUUID()}`

const DAY_MS = 24 * 60 * 60_000

/** Puts a run in the place of its former state, or first. */
const withRun = (runs: Runs, run: ScheduledTaskRun): Runs =>
  runs.some(({ id }) => id === run.id)
    ? runs.map((one) => (one.id === run.id ? run : one))
    : [run, ...runs].slice(0, SCHEDULED_TASK_RUN_LOG_LIMIT)

/** Says what became of a run that waits for the person. That is said once. */
const withResolution = (
  runs: Runs,
  runId: string | undefined,
  resolution: ScheduledRunResolution,
  status: 'missed' | 'interrupted' = 'missed',
): Runs => {
  const isMeant = (run: ScheduledTaskRun) => run.id === runId && run.status === status && !run.resolution
  return runs.some(isMeant) ? runs.map((run) => (isMeant(run) ? { ...run, resolution } : run)) : runs
}

/** Leaves out every slot that has had its run, also when the clock or the person goes back to it. */
export const withoutRepeats = (
  schedule: ScheduleSpec,
  runs: Runs,
  nextRunAt: number | null,
): number | null => {
  let next = nextRunAt
  while (next !== null && runs.some(({ scheduledFor }) => scheduledFor === next))
    next = nextRunAfterFire(schedule, next)
  return next
}

interface Start {
  readonly runId: string
  readonly scheduledFor: number
  readonly now: number
  /** The run is that of the schedule, which goes on to the next. One run does for all times that passed while it waited. */
  readonly advances: boolean
}

export const startRun = (
  task: ScheduledTask,
  { runId, scheduledFor, now, advances }: Start,
): ScheduledTask => ({
  ...task,
  runs: withRun(task.runs, { id: runId, scheduledFor, firedAt: now, status: 'running' }),
  lastRunAt: now,
  lastRunStatus: 'running',
  updatedAt: now,
  ...(advances && { nextRunAt: nextOccurrence(task.schedule, now) }),
})

/** Undoes the start of a run of the schedule. The same task means that it can't be undone. */
export const takeBackStart = (task: ScheduledTask, runId: string): ScheduledTask => {
  const run = task.runs.find(({ id }) => id === runId)
  if (!run) return task
  const runs = task.runs.filter((one) => one !== run)
  // Somebody may have given it another schedule since.
  const isNext = task.nextRunAt === nextOccurrence(task.schedule, run.firedAt)
  return {
    ...task,
    runs,
    ...(isNext && { nextRunAt: run.scheduledFor }),
    lastRunAt: runs.find(({ status }) => status !== 'missed')?.firedAt,
    lastRunStatus: runs[0]?.status,
  }
}

/** Notes one missed run, however many slots have passed, and goes on with the first that is still to come. */
export const missRun = (task: ScheduledTask, runId: string, now: number): ScheduledTask => {
  const scheduledFor = task.nextRunAt ?? now
  return {
    ...task,
    pendingMissed: { scheduledFor, detectedAt: now },
    runs: withRun(task.runs, { id: runId, scheduledFor, firedAt: now, status: 'missed' }),
    lastRunStatus: 'missed',
    nextRunAt: nextOccurrence(task.schedule, now),
    updatedAt: now,
  }
}

/** Without an id the run is meant that waits for the person's decision. */
export const findMissedRun = ({ runs, pendingMissed }: ScheduledTask, runId?: string) =>
  runs.find(
    ({ id, status, scheduledFor, resolution }) =>
      status === 'missed' &&
      !resolution &&
      (runId === undefined ? scheduledFor === pendingMissed?.scheduledFor : id === runId),
  )

/** Says what became of a missed run. The same task means that there was nothing to say. */
export const resolveMissed = (
  task: ScheduledTask,
  resolution: ScheduledRunResolution,
  now: number,
  runId?: string,
): ScheduledTask => {
  const { pendingMissed } = task
  const run = findMissedRun(task, runId)
  if (runId !== undefined && !run) return task
  const isPending =
    pendingMissed !== null && (runId === undefined || run?.scheduledFor === pendingMissed.scheduledFor)
  if (!run && !isPending) return task
  return {
    ...task,
    runs: withResolution(task.runs, run?.id, resolution),
    ...(isPending && { pendingMissed: null }),
    updatedAt: now,
  }
}

export const resolveInterrupted = (
  task: ScheduledTask,
  resolution: ScheduledRunResolution,
  now: number,
  runId: string,
): ScheduledTask => {
  const runs = withResolution(task.runs, runId, resolution, 'interrupted')
  return runs === task.runs ? task : { ...task, runs, updatedAt: now }
}

/** Marks those of these runs that were still going on. The same task means that there were none. */
export const interruptRuns = (task: ScheduledTask, runIds: readonly string[]): ScheduledTask => {
  const isLost = ({ id, status }: ScheduledTaskRun) => status === 'running' && runIds.includes(id)
  if (!task.runs.some(isLost)) return task
  const runs = task.runs.map((run) => (isLost(run) ? { ...run, status: 'interrupted' as const } : run))
  const isRunning = runs.some(({ status }) => status === 'running')
  return {
    ...task,
    runs,
    ...(task.lastRunStatus === 'running' && !isRunning && { lastRunStatus: 'interrupted' }),
  }
}

/**
 * A run that was planned in another time zone, at the same time on the clocks of this one. Where that has passed it
 * comes as planned, so that none is left out.
 */
const inThisZone = (schedule: ScheduleSpec, planned: number, now: number): number => {
  if (nextOccurrence(schedule, planned, true) === planned) return planned
  const here = nextOccurrence(schedule, planned - DAY_MS / 2)
  return here !== null && here > now ? here : planned
}

/**
 * Follows the person into another time zone, and goes back to the first run that is to come when the clock was far
 * ahead for a while: a task would rest for years after a wrong date. After less than a day it waits, so that nothing
 * is done twice.
 */
export const followClock = (before: ScheduledTask, now: number): ScheduledTask => {
  const { nextRunAt, createdAt } = before
  // A clock that shows a time before the task was made is the one that is wrong.
  if (nextRunAt === null || now < createdAt) return before
  const task = withChosenDates(before)
  const { schedule, runs } = task
  if (schedule.kind === 'once') return task
  const first = withoutRepeats(schedule, runs, nextOccurrence(schedule, now))
  const isFarAhead = first !== null && first + DAY_MS < nextRunAt
  const next = isFarAhead ? first : inThisZone(schedule, nextRunAt, now)
  return next === nextRunAt ? task : { ...task, nextRunAt: next }
}
