import { createLogger, type UserId } from '#main/node'
import { handleIpcInvoke, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { WindowManagementService } from '#main/shell/windows'
import { createUUID, initializeQueue } from '#shared/lib'
import type { ScheduledRunRequest, ScheduledTask } from '#shared/schedule'
import type { ScheduledTaskNotifier } from './scheduled-task-notifier.ts'
import { ScheduledTasksScheduler } from './scheduled-tasks-scheduler.ts'
import type { ScheduledTasksService } from './scheduled-tasks-service.ts'

const logger = createLogger('[ScheduleChannel]:')

/** A panel that hasn't come by then won't, and a run that began now would surprise people. */
const LONGEST_WAIT_MS = 5 * 60_000

/** Where scheduled runs are carried out. */
export interface PanelRuns {
  deliverScheduledRun(run: ScheduledRunRequest): void
  /** "waiting" for the panel, "delivered" to the one that is there, or "lost" with one that isn't there any more. */
  stateOfScheduledRun(runId: string): 'waiting' | 'delivered' | 'lost' | undefined
  withdrawScheduledRun(runId: string): void
}

interface ChannelParts {
  readonly windows: Pick<WindowManagementService, 'mainWindow' | 'panelWindow'>
  readonly tasks: ScheduledTasksService
  readonly notifier: ScheduledTaskNotifier
  readonly panel: PanelRuns
  /** Whether the assistant has a run, which may still be getting ready. */
  readonly isAssistantBusy: () => boolean
  /** In milliseconds since 1970. */
  readonly now?: () => number
}

/** Has scheduled tasks run in their time, and lets windows show and change them. */
export class ScheduleChannel {
  readonly #parts: ChannelParts
  readonly #now: () => number
  readonly #scheduler: ScheduledTasksScheduler
  /** A run that is being noted hasn't reached the panel yet, and would pass for an abandoned one. */
  readonly #turns = initializeQueue()

  constructor(parts: ChannelParts) {
    this.#parts = parts
    this.#now = parts.now ?? Date.now
    this.#scheduler = new ScheduledTasksScheduler({
      tasks: parts.tasks,
      now: this.#now,
      settleAbandonedRuns: () => this.#turns.run(() => this.#settleAbandonedRuns()),
      notifyMissed: (missed) => parts.notifier.notifyMissed(missed),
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
    handleIpcInvoke('scheduled-tasks-delete', (_event, id) => this.#change(tasks.remove(id)))
    handleIpcInvoke('scheduled-tasks-run-now', (_event, id, runId) =>
      this.#turns.run(() => this.#runNow(id, runId)),
    )
    handleIpcInvoke('scheduled-tasks-ignore-missed', (_event, id, runId) =>
      this.#change(tasks.resolveMissed(id, 'ignore', now(), runId)),
    )
    handleIpcInvoke('scheduled-tasks-ignore-interrupted', (_event, id, runId) =>
      this.#change(tasks.resolveInterrupted(id, 'ignore', now(), runId)),
    )

    const isPanel = (sender: unknown) => sender === windows.panelWindow?.webContents
    onIpcEvent('scheduled-run-session', ({ sender }, session) => {
      if (isPanel(sender)) void this.#change(tasks.recordRunSession(session, now()))
    })
    onIpcEvent('scheduled-run-result', ({ sender }, result) => {
      if (isPanel(sender)) void this.#change(tasks.recordRunResult(result, now()))
    })
  }

  /** Who is signed in has changed. What is due for them has begun when this settles. */
  async setUser(userId: UserId): Promise<void> {
    this.stop()
    if (this.#parts.tasks.setUser(userId)) this.announce()
    if (userId !== null) await this.#scheduler.start()
  }

  /** Begins nothing more for the person who is signed in. */
  stop(): void {
    this.#scheduler.stop()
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

  /** What is due by the change begins at once. */
  async #reschedule<Result>(change: Promise<Result>): Promise<Result> {
    const result = await this.#change(change)
    void this.#scheduler.tick()
    return result
  }

  async #fire(task: ScheduledTask, scheduledFor: number): Promise<boolean> {
    const { tasks, notifier } = this.#parts
    const runId = this.#newRunId()
    const started = await tasks.recordRunStart(task.id, runId, scheduledFor, this.#now())
    // Its user may have begun to sign out meanwhile.
    if (!started || !this.#scheduler.isOn) return false
    this.#handOver(started, runId)
    notifier.notifyRunStarted(started)
    return true
  }

  async #runNow(id: string, formerRunId?: string): Promise<{ started: boolean }> {
    const { tasks, isAssistantBusy } = this.#parts
    await this.#settleAbandonedRuns()
    // One that was handed over may not have reached the assistant yet.
    if (isAssistantBusy() || (await tasks.getRunning()).length > 0) return { started: false }
    const runId = this.#newRunId()
    const task = await this.#change(tasks.recordManualStart(id, runId, this.#now(), formerRunId))
    if (task) this.#handOver(task, runId)
    return { started: task !== null }
  }

  #newRunId(): string {
    return `scheduled_run_${createUUID()}`
  }

  #handOver({ id: taskId, input }: ScheduledTask, runId: string): void {
    this.#parts.panel.deliverScheduledRun({ taskId, runId, input })
  }

  /** Finds runs that were replaced before the panel came, or whose panel has gone with them. */
  async #settleAbandonedRuns(): Promise<void> {
    const { tasks, panel, isAssistantBusy } = this.#parts
    const isAbandoned = (runId: string, firedAt: number): boolean => {
      const state = panel.stateOfScheduledRun(runId)
      if (state === 'waiting') return Math.abs(this.#now() - firedAt) > LONGEST_WAIT_MS
      return state === undefined || (state === 'lost' && !isAssistantBusy())
    }
    const abandoned = (await tasks.getRunning())
      .filter(({ id, firedAt }) => isAbandoned(id, firedAt))
      .map(({ id }) => id)
    if (abandoned.length === 0) return
    for (const id of abandoned) panel.withdrawScheduledRun(id)
    logger.warn('Scheduled runs were abandoned:', abandoned.length)
    await this.#change(tasks.markInterrupted(abandoned))
  }
}
