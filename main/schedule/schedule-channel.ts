import { createLogger, type UserId } from '#main/node'
import { handleIpcInvoke, onPanelEvent, sendToRenderer } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import { initializeQueue } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { ScheduledRunRefusal, ScheduledRunRequest, ScheduledTask } from '#shared/schedule'
import { type ScheduleAssistant, ScheduledRun } from './scheduled-run.ts'
import type { ScheduledTaskNotifier } from './scheduled-task-notifier.ts'
import { ScheduledTasksScheduler } from './scheduled-tasks-scheduler.ts'
import type { ScheduledTasksService } from './scheduled-tasks-service.ts'
import { newRunId } from './task-changes.ts'

const logger = createLogger('[ScheduleChannel]:')

/** A panel that hasn't come by then won't, and a run that began now would surprise people. */
const LONGEST_WAIT_MS = 5 * 60_000

/** Where scheduled runs are started. */
export interface PanelRuns {
  /** The run waits for a panel until it is withdrawn. */
  deliverScheduledRun(run: ScheduledRunRequest): void
  withdrawScheduledRun(): void
}

interface ChannelParts {
  readonly windows: Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>
  readonly tasks: ScheduledTasksService
  readonly notifier: ScheduledTaskNotifier
  readonly panel: PanelRuns
  readonly assistant: ScheduleAssistant
  /** False while the person has something to decide first. Until then tasks wait, as they do behind another job. */
  readonly mayBegin?: () => boolean
  /** In milliseconds since 1970. */
  readonly now?: () => number
}

interface StartedRun {
  readonly run: ScheduledRun
  readonly taskId: string
  readonly startedAt: number
  /** Its time had come. Otherwise somebody has asked for it just now. */
  readonly isOfSchedule: boolean
}

/** Has scheduled tasks run in their time, and lets windows show and change them. */
export class ScheduleChannel {
  readonly #parts: ChannelParts
  readonly #now: () => number
  readonly #scheduler: ScheduledTasksScheduler
  /** A run that is being noted isn't the current one yet, and would pass for an abandoned one. */
  readonly #turns = initializeQueue()
  /** The assistant has one at a time. */
  #current: StartedRun | null = null

  constructor(parts: ChannelParts) {
    this.#parts = parts
    this.#now = parts.now ?? Date.now
    this.#scheduler = new ScheduledTasksScheduler({
      tasks: parts.tasks,
      now: this.#now,
      settleAbandonedRuns: () => this.#turns.run(() => this.#settleAbandonedRuns()),
      isTaskAtWork: () => this.#current !== null,
      notifyMissed: (missed, wasBusy) => parts.notifier.notifyMissed(missed, wasBusy),
      onChanged: () => this.announce(),
      fire: (task, scheduledFor) => this.#turns.run(() => this.#fire(task, scheduledFor)),
    })
  }

  initializeListeners(): void {
    const { tasks, windows } = this.#parts
    const now = this.#now
    handleIpcInvoke('scheduled-tasks-page', (_event, query) => tasks.getPage(query))
    handleIpcInvoke('scheduled-tasks-get', (_event, id) => tasks.get(id))
    handleIpcInvoke('scheduled-tasks-of-session', (_event, sessionId) => tasks.findBySession(sessionId))
    handleIpcInvoke('scheduled-tasks-session-links', () => tasks.getSessionLinks())
    handleIpcInvoke('scheduled-tasks-overlap', (_event, schedule, editedTaskId) =>
      tasks.findOverlap(schedule, now(), editedTaskId),
    )
    handleIpcInvoke('scheduled-tasks-create', (_event, creation) =>
      this.#reschedule(tasks.create(creation, now())),
    )
    handleIpcInvoke('scheduled-tasks-update', (_event, change) =>
      this.#reschedule(tasks.update(change, now())),
    )
    handleIpcInvoke('scheduled-tasks-set-enabled', async (_event, id, isEnabled) => {
      await this.#reschedule(tasks.setEnabled(id, isEnabled, now()))
    })
    handleIpcInvoke('scheduled-tasks-delete', (_event, id) => this.#delete(id))
    handleIpcInvoke('scheduled-tasks-run-now', (_event, id, runId) =>
      this.#turns.run(() => this.#runNow(id, runId)),
    )
    handleIpcInvoke('scheduled-tasks-ignore-missed', (_event, id, runId) =>
      this.#change(tasks.resolveMissed(id, 'ignore', now(), runId)),
    )
    handleIpcInvoke('scheduled-tasks-ignore-interrupted', (_event, id, runId) =>
      this.#change(tasks.resolveInterrupted(id, 'ignore', now(), runId)),
    )

    onPanelEvent(windows, 'scheduled-run-refused', (_event, refusal) => void this.#takeRefusal(refusal))
  }

  /** Who is signed in has changed. What is due for them has begun when this settles. */
  async setUser(userId: UserId): Promise<void> {
    this.stop()
    if (this.#parts.tasks.setUser(userId)) {
      this.#leaveCurrent()
      this.announce()
    }
    if (userId !== null) await this.#scheduler.start()
  }

  /** Begins nothing more for the person who is signed in. */
  stop(): void {
    this.#scheduler.stop()
  }

  /** Finds the run that has left this session in the AI history. */
  findRunBySession(sessionId: string): ReturnType<ScheduledTasksService['findRunBySession']> {
    return this.#parts.tasks.findRunBySession(sessionId)
  }

  /** Tells the main window that the tasks have changed. */
  announce(): void {
    sendToRenderer(this.#parts.windows.mainWindow, 'scheduled-tasks-changed')
  }

  async #change<Result>(change: Promise<Result>): Promise<Result> {
    const result = await change
    this.announce()
    return result
  }

  /** A run of the task that still waits for the panel doesn't begin any more. */
  #delete(id: string): Promise<void> {
    if (this.#current?.taskId === id && !this.#current.run.isTakenUp) this.#leaveCurrent()
    return this.#change(this.#parts.tasks.remove(id))
  }

  /** What is due by the change begins at once. */
  async #reschedule<Result>(change: Promise<Result>): Promise<Result> {
    const result = await this.#change(change)
    void this.#scheduler.tick()
    return result
  }

  get #isBusy(): boolean {
    const { activeRequestId } = this.#parts.assistant.getRuntimeInfo()
    return this.#current !== null || activeRequestId !== null || this.#parts.mayBegin?.() === false
  }

  async #fire(task: ScheduledTask, scheduledFor: number): Promise<boolean> {
    if (this.#isBusy) return false
    const { tasks } = this.#parts
    const { userId } = tasks
    const runId = newRunId()
    const started = await tasks.recordRunStart(task.id, runId, scheduledFor, this.#now())
    // Its user may have begun to sign out meanwhile.
    if (!started || !this.#scheduler.isOn || userId !== tasks.userId) return false
    this.#start(started, runId, true)
    return true
  }

  async #runNow(id: string, formerRunId?: string): Promise<{ started: boolean }> {
    await this.#settleAbandonedRuns()
    // Whoever has pressed twice wants it once, and it does run.
    if (!formerRunId && this.#current?.taskId === id) return { started: true }
    if (this.#isBusy) return { started: false }
    const runId = newRunId()
    const { tasks } = this.#parts
    const task = await this.#change(tasks.recordManualStart(id, runId, this.#now(), formerRunId))
    if (task) this.#start(task, runId, false)
    return { started: task !== null }
  }

  /** Has the panel start a run whose start is noted. */
  #start(task: ScheduledTask, runId: string, isOfSchedule: boolean): void {
    const { assistant, notifier, panel, tasks } = this.#parts
    const taskId = task.id
    const run = new ScheduledRun(runId, assistant, {
      onTakenUp: () => panel.withdrawScheduledRun(),
      onBegin: (sessionId) => {
        if (isOfSchedule) notifier.notifyRunStarted(task)
        if (sessionId) void this.#change(tasks.recordRunSession({ taskId, runId, sessionId }, this.#now()))
      },
      onEnd: (end) => {
        this.#current = null
        void this.#change(tasks.recordRunResult({ taskId, runId, ...end }, this.#now()))
      },
    })
    this.#current = { run, taskId, startedAt: this.#now(), isOfSchedule }
    panel.deliverScheduledRun({ taskId, runId, name: task.name, input: task.input })
  }

  async #takeRefusal({ runId, reason }: ScheduledRunRefusal): Promise<void> {
    const { tasks } = this.#parts
    if (this.#current?.run.id !== runId) return
    const { taskId, isOfSchedule } = this.#current
    this.#leaveCurrent()
    if (reason === 'busy' && isOfSchedule) return this.#change(tasks.takeBackStart(taskId, runId))
    const error = i18n.t(`common:scheduledTasks.${reason === 'busy' ? 'skippedBusy' : 'notStarted'}`)
    await this.#change(tasks.recordRunResult({ taskId, runId, status: 'failed', error }, this.#now()))
  }

  #leaveCurrent(): void {
    this.#current?.run.leave()
    this.#current = null
    this.#parts.panel.withdrawScheduledRun()
  }

  /** Finds runs that were cut off with the application, or that no panel has started. */
  async #settleAbandonedRuns(): Promise<void> {
    const { tasks } = this.#parts
    const { run, startedAt = 0 } = this.#current ?? {}
    if (run && !run.isTakenUp && Math.abs(this.#now() - startedAt) > LONGEST_WAIT_MS) this.#leaveCurrent()
    const abandoned = (await tasks.getRunning())
      .map(({ id }) => id)
      .filter((id) => id !== this.#current?.run.id)
    if (abandoned.length === 0) return
    logger.warn('Scheduled runs were abandoned:', abandoned.length)
    await this.#change(tasks.markInterrupted(abandoned))
  }
}
