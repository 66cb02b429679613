import { partition } from 'es-toolkit'
import { createLogger } from '#main/node'
import type { ScheduledTask } from '#shared/schedule'
import type { DueTask, ScheduledTasksService } from './scheduled-tasks-service.ts'

const logger = createLogger('[ScheduledTasksScheduler]:')

const TICK_MS = 30_000
/** A run that is later than this isn't begun without being asked for. */
const MISSED_GRACE_MS = 120_000

/** People travel. Node looks for the system's time zone only when this variable is changed. */
const findTimeZone = (): void => {
  if (process.env.TZ === undefined) delete process.env.TZ
}

/** A run that is due and could not begin. */
interface WaitingRun {
  readonly scheduledFor: number
  /** From when on it is late. */
  readonly since: number
}

interface SchedulerParts {
  readonly tasks: Pick<ScheduledTasksService, 'followClock' | 'getDue' | 'markMissed'>
  /** The time of day in milliseconds since 1970. A clock that measures durations isn't set with the computer's. */
  readonly now: () => number
  /** Ends runs of which nobody will hear any more. */
  readonly settleAbandonedRuns: () => Promise<unknown>
  /** Another scheduled task is at work. Those that wait for it aren't late meanwhile. */
  readonly isTaskAtWork: () => boolean
  readonly notifyMissed: (tasks: readonly ScheduledTask[], wasBusy: boolean) => void
  readonly onChanged: () => void
  /** Begins a run; false when it has to wait, or there was nothing to begin any more. */
  readonly fire: (task: ScheduledTask, scheduledFor: number) => Promise<boolean>
}

/** Looks twice a minute which tasks are due, as long as somebody is signed in. */
export class ScheduledTasksScheduler {
  readonly #parts: SchedulerParts
  #timer: NodeJS.Timeout | null = null
  #ticking: Promise<void> | null = null
  /** By the ids of their tasks. */
  #waiting: ReadonlyMap<string, WaitingRun> = new Map()

  constructor(parts: SchedulerParts) {
    this.#parts = parts
  }

  get isOn(): boolean {
    return this.#timer !== null
  }

  /** Looks at once, also when it has been started before. */
  async start(): Promise<void> {
    this.#timer ??= setInterval(() => void this.tick(), TICK_MS)
    // One that is just looking began for somebody else, perhaps.
    await this.#ticking
    await this.tick()
  }

  /** Begins nothing any more, also when it is just looking. */
  stop(): void {
    if (this.#timer) clearInterval(this.#timer)
    this.#timer = null
  }

  /** Looks what is due, unless it is just doing so. */
  async tick(): Promise<void> {
    if (this.#ticking || !this.isOn) return
    this.#ticking = this.#lookForTasks().catch((error: unknown) => logger.error('Tick failed:', error))
    await this.#ticking
    this.#ticking = null
  }

  async #lookForTasks(): Promise<void> {
    const { tasks, now, settleAbandonedRuns, isTaskAtWork, onChanged, fire } = this.#parts
    const time = now()
    findTimeZone()
    await settleAbandonedRuns()
    if (await tasks.followClock(time)) onChanged()

    const lateSince = (task: DueTask) => this.#waitingRunOf(task)?.since ?? task.nextRunAt
    const isMissed = (task: DueTask) => time - lateSince(task) > MISSED_GRACE_MS
    const [missed, due] = partition(await tasks.getDue(time), isMissed)
    if (missed.length > 0) await this.#miss(missed, time)

    const waiting = new Map<string, WaitingRun>()
    let hasFired = false
    for (const task of due) {
      if (!this.isOn) return
      // The one before it may have begun just now.
      const since = isTaskAtWork() ? time : lateSince(task)
      waiting.set(task.id, { scheduledFor: task.nextRunAt, since })
      try {
        hasFired = (await fire(task, task.nextRunAt)) || hasFired
      } catch (error) {
        logger.error('Failed to fire task', task.id, error)
      }
    }
    this.#waiting = waiting
    if (hasFired) onChanged()
  }

  #waitingRunOf({ id, nextRunAt }: DueTask): WaitingRun | undefined {
    const run = this.#waiting.get(id)
    return run?.scheduledFor === nextRunAt ? run : undefined
  }

  async #miss(missed: readonly DueTask[], time: number): Promise<void> {
    const { tasks, notifyMissed, onChanged } = this.#parts
    await tasks.markMissed(
      missed.map(({ id }) => id),
      time,
    )
    const [waited, others] = partition(missed, (task) => this.#waitingRunOf(task) !== undefined)
    notifyMissed(waited, true)
    notifyMissed(others, false)
    onChanged()
  }
}
