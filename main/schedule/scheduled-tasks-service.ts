import type { UserId } from '#main/node'
import { EncryptedUserList, type KeyParts } from '#main/shell/encrypted-file'
import { createUUID, cutShort, inOneLine } from '#shared/lib'
import {
  computeNextRunAt,
  findScheduleOverlap,
  type ScheduledRunResolution,
  type ScheduledRunResult,
  type ScheduledRunSession,
  type ScheduledSessionLink,
  type ScheduledTask,
  type ScheduledTaskChange,
  type ScheduledTaskCreation,
  type ScheduledTaskPage,
  type ScheduledTaskQuery,
  type ScheduledTaskRun,
  type ScheduleOverlap,
  type ScheduleSpec,
} from '#shared/schedule'
import { findPage } from './find-page.ts'
import {
  followClock,
  interruptRuns,
  missRun,
  newRunId,
  resolveInterrupted,
  resolveMissed,
  startRun,
  takeBackStart,
  withoutRepeats,
} from './task-changes.ts'

const NAME_LENGTH = 60

const nameOf = (goal: string): string => cutShort(inOneLine(goal), NAME_LENGTH) || 'Scheduled task'

const linkTo = ({ id, name, schedule }: ScheduledTask): ScheduledSessionLink => ({
  taskId: id,
  taskName: name,
  recurring: schedule.kind === 'recurring',
})

/** One task that can't be read mustn't keep all others from running. */
const isSound = ({ name, input, schedule, runs }: Partial<ScheduledTask>): boolean =>
  typeof name === 'string' &&
  typeof input?.goal === 'string' &&
  (schedule?.kind === 'once' || schedule?.recurrence !== undefined) &&
  Array.isArray(runs)

/** A task whose next run should begin. */
export type DueTask = ScheduledTask & { readonly nextRunAt: number }

type Change = (task: ScheduledTask) => ScheduledTask

/**
 * The tasks that the signed-in person has scheduled, with what became of their runs. A change that can't be stored
 * fails and isn't made. What happened by itself is kept in memory then, so that nothing is done or told again.
 */
export class ScheduledTasksService {
  readonly #tasks: EncryptedUserList<ScheduledTask>

  constructor(parts: Omit<KeyParts, 'namespace'>) {
    this.#tasks = new EncryptedUserList({
      ...parts,
      namespace: 'scheduled-tasks',
      settle: (task) => (isSound(task) ? task : null),
    })
  }

  get userId(): UserId {
    return this.#tasks.userId
  }

  /** Answers whether it is another user than before. */
  setUser(userId: UserId): boolean {
    return this.#tasks.setUser(userId)
  }

  /** What another user has in the same file stays there unseen. */
  async getAll(): Promise<readonly ScheduledTask[]> {
    const tasks = await this.#tasks.read()
    return tasks.filter(({ userId = this.#tasks.userId }) => userId === this.#tasks.userId)
  }

  async get(id: string): Promise<ScheduledTask | null> {
    return (await this.getAll()).find((task) => task.id === id) ?? null
  }

  async getPage(query: ScheduledTaskQuery): Promise<ScheduledTaskPage> {
    return findPage(await this.getAll(), query)
  }

  async findBySession(sessionId: string): Promise<ScheduledSessionLink | null> {
    const found = await this.findRunBySession(sessionId)
    return found && linkTo(found.task)
  }

  /** Finds the run that has left this session in the AI history. */
  async findRunBySession(
    sessionId: string,
  ): Promise<{ readonly task: ScheduledTask; readonly run: ScheduledTaskRun } | null> {
    for (const task of await this.getAll()) {
      const run = task.runs.find((one) => one.sessionId === sessionId)
      if (run) return { task, run }
    }
    return null
  }

  async getSessionLinks(): Promise<Readonly<Record<string, ScheduledSessionLink>>> {
    const links = (await this.getAll()).flatMap((task) =>
      task.runs.flatMap(({ sessionId }) => (sessionId ? [[sessionId, linkTo(task)] as const] : [])),
    )
    return Object.fromEntries(links)
  }

  /** Leaves out the task of which it is the new schedule. */
  async findOverlap(
    schedule: ScheduleSpec,
    now: number,
    editedTaskId?: string,
  ): Promise<ScheduleOverlap | null> {
    const others = (await this.getAll()).filter(({ id }) => id !== editedTaskId)
    return findScheduleOverlap(schedule, others, now)
  }

  /** Lists enabled tasks whose next run is due, the one that has waited longest first. */
  async getDue(now: number): Promise<readonly DueTask[]> {
    const isDue = (task: ScheduledTask): task is DueTask =>
      task.enabled && task.nextRunAt !== null && task.nextRunAt <= now
    return (await this.getAll()).filter(isDue).sort((one, other) => one.nextRunAt - other.nextRunAt)
  }

  async getRunning(): Promise<readonly ScheduledTaskRun[]> {
    return (await this.getAll()).flatMap(({ runs }) => runs.filter(({ status }) => status === 'running'))
  }

  create({ name, enabled = true, input, schedule }: ScheduledTaskCreation, now: number) {
    const id = `scheduled_task_${createUUID()}`
    return this.#tasks.change(
      id,
      (_none, userId): ScheduledTask => ({
        id,
        ...(userId !== null && { userId }),
        name: name?.trim() || nameOf(input.goal),
        createdAt: now,
        updatedAt: now,
        enabled,
        input,
        schedule,
        nextRunAt: computeNextRunAt(schedule, now),
        pendingMissed: null,
        runs: [],
      }),
    )
  }

  /** Null when there is no such task. */
  update({ id, name, enabled, input, schedule }: ScheduledTaskChange, now: number) {
    return this.#change(id, (before) => {
      const task = schedule
        ? { ...resolveMissed(before, 'reschedule', now), schedule, chosenDates: undefined }
        : before
      const isNew = schedule !== undefined || (enabled === true && !before.enabled)
      return {
        ...task,
        ...(name?.trim() && { name: name.trim() }),
        ...(enabled !== undefined && { enabled }),
        ...(input && { input }),
        ...(isNew && {
          nextRunAt: withoutRepeats(task.schedule, task.runs, computeNextRunAt(task.schedule, now)),
        }),
        updatedAt: now,
      }
    })
  }

  setEnabled(id: string, enabled: boolean, now: number) {
    return this.update({ id, enabled }, now)
  }

  async remove(id: string): Promise<void> {
    await this.#tasks.change(id, () => null)
  }

  /**
   * Takes a slot for a run. Null when it isn't the task's next any more. The run may begin only once this is done:
   * the slot is gone then, whatever happens.
   */
  async recordRunStart(id: string, runId: string, scheduledFor: number, now: number) {
    return this.#begin(id, runId, (task) =>
      task.enabled && task.nextRunAt === scheduledFor
        ? startRun(task, { runId, scheduledFor, now, advances: true })
        : task,
    )
  }

  /** Begins a run that the person wants now, perhaps for one that was missed or interrupted. */
  async recordManualStart(id: string, runId: string, now: number, formerRunId?: string) {
    return this.#begin(id, runId, (task) => {
      const former = task.runs.find((run) => run.id === formerRunId)
      const scheduledFor = former?.scheduledFor ?? task.pendingMissed?.scheduledFor ?? now
      const resolved =
        formerRunId !== undefined && former?.status === 'interrupted'
          ? resolveInterrupted(task, 'rerun', now, formerRunId)
          : resolveMissed(task, 'rerun', now, formerRunId)
      return startRun(resolved, { runId, scheduledFor, now, advances: false })
    })
  }

  /** Takes back the start of a run that could not begin yet: it is still to come. */
  async takeBackStart(id: string, runId: string): Promise<void> {
    await this.#note(id, (task) => takeBackStart(task, runId))
  }

  async recordRunSession({ taskId, runId, sessionId }: ScheduledRunSession, now: number): Promise<void> {
    await this.#note(taskId, (task) => {
      const [newest] = task.runs
      if (!task.runs.some((run) => run.id === runId && run.sessionId !== sessionId)) return task
      return {
        ...task,
        runs: task.runs.map((run) => (run.id === runId ? { ...run, sessionId } : run)),
        ...(newest?.id === runId && { lastRunSessionId: sessionId }),
        updatedAt: now,
      }
    })
  }

  async recordRunResult(result: ScheduledRunResult, now: number): Promise<void> {
    const { taskId, runId, status, sessionId, error } = result
    await this.#note(taskId, (task) => {
      const isKnown = task.runs.some(({ id }) => id === runId)
      if (!isKnown) return task
      const withResult = ({
        error: _error,
        sessionId: former,
        ...run
      }: ScheduledTaskRun): ScheduledTaskRun => {
        const session = sessionId === undefined ? former : sessionId
        return { ...run, status, ...(session && { sessionId: session }), ...(error && { error }) }
      }
      return {
        ...task,
        runs: task.runs.map((run) => (run.id === runId ? withResult(run) : run)),
        lastRunStatus: status,
        ...(sessionId && { lastRunSessionId: sessionId }),
        updatedAt: now,
      }
    })
  }

  /** Ends runs of which nobody will tell the end any more. Answers whether there were any. */
  async markInterrupted(runIds: readonly string[]): Promise<boolean> {
    return this.#tasks.note((task) => interruptRuns(task, runIds))
  }

  async markMissed(ids: readonly string[], now: number): Promise<void> {
    const missed = new Set(ids)
    await this.#tasks.note((task) => (missed.has(task.id) ? missRun(task, newRunId(), now) : task))
  }

  async resolveMissed(id: string, resolution: ScheduledRunResolution, now: number, runId?: string) {
    await this.#change(id, (task) => resolveMissed(task, resolution, now, runId))
  }

  async resolveInterrupted(id: string, resolution: ScheduledRunResolution, now: number, runId: string) {
    await this.#change(id, (task) => resolveInterrupted(task, resolution, now, runId))
  }

  /** Looks at the clock, which may have been set back or moved to another zone. Answers whether a run moved with it. */
  async followClock(now: number): Promise<boolean> {
    return this.#tasks.note((task) => followClock(task, now))
  }

  async #begin(id: string, runId: string, start: Change): Promise<ScheduledTask | null> {
    const task = await this.#change(id, start)
    return task?.runs.some((run) => run.id === runId) ? task : null
  }

  /** Null without such a task. */
  #change(id: string, change: Change): Promise<ScheduledTask | null> {
    return this.#tasks.change(id, (task) => task && change(task))
  }

  async #note(id: string, change: Change): Promise<void> {
    await this.#tasks.note((task) => (task.id === id ? change(task) : task))
  }
}
