import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { WebContents } from 'electron'
import { FakeEncryption, forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import type { WorkflowEvent } from '#main/workflow'
import type { ScheduledRunRequest, ScheduledTaskCreation } from '#shared/schedule'
import type { WorkflowStatusUpdate } from '#shared/workflow'
import { ScheduleChannel, ScheduledTaskNotifier, ScheduledTasksService } from './index.ts'

export const input = {
  goal: 'Water the plants',
  context: null,
  attachments: [],
  selectedSkillIds: [],
  selectedMcpServerIds: [],
  mode: 'automate',
}

/** A computer on which the application starts, ends and is killed, with a clock that people set. */
export class TestComputer {
  now = new Date('2026-12-31T12:00').getTime()
  /** The assistant works for the person. */
  isAssistantBusy = false
  /** Runs that the panel was given, from the beginning. */
  readonly delivered: ScheduledRunRequest[] = []
  /** A run waits for the panel. */
  isAwaited = false
  /** Title and text of what people were told. */
  readonly notices: string[] = []
  /** The panel's way with the runs that it is given. */
  panel: 'starts' | 'is busy' | 'is away' = 'starts'
  /** Answers that the assistant got in the person's name. */
  readonly answers: unknown[] = []
  readonly #observers = new Set<(event: WorkflowEvent) => void>()
  #runId: string | null = null
  #pressNotice = () => {}
  openedPages = 0
  readonly #panelPage = {} as WebContents
  #channel!: ScheduleChannel

  constructor(readonly folder = mkdtempSync(join(tmpdir(), 'norvanta-schedule-'))) {}

  /** Starts the application, or starts it again after it was killed. */
  async start(userId: string | null = 'anna'): Promise<void> {
    // Here the one before would write on beside it.
    if (this.#channel) await this.#whenNoted()
    this.#channel?.stop()
    forgetListeners()
    this.#observers.clear()
    this.#runId = null
    const computer = this
    class Notification {
      constructor(readonly options: { title: string; body: string }) {}
      on(event: string, listener: () => void) {
        if (event === 'click') computer.#pressNotice = listener
      }
      show() {
        computer.notices.push(this.options.body)
      }
    }
    this.#channel = new ScheduleChannel({
      windows: { mainWindow: null, panelWindow: { webContents: this.#panelPage } as never },
      tasks: new ScheduledTasksService({
        baseDir: join(this.folder, 'tasks'),
        encryption: new FakeEncryption(),
      }),
      notifier: new ScheduledTaskNotifier({
        Notification: Notification as never,
        openScheduledTasksPage: () => this.openedPages++,
      }),
      panel: {
        deliverScheduledRun: (run) => {
          this.delivered.push(run)
          this.isAwaited = true
          this.#takeRun(run)
        },
        withdrawScheduledRun: () => {
          this.isAwaited = false
        },
      },
      assistant: {
        observe: (listener) => {
          this.#observers.add(listener)
          return () => this.#observers.delete(listener)
        },
        getRuntimeInfo: () =>
          ({ activeRequestId: this.isAssistantBusy ? 'of-the-person' : this.#runId }) as never,
        provideUserInput: (answer) => void this.answers.push(answer),
        provideToolDecision: (decisions) => void this.answers.push(decisions),
      },
      now: () => this.now,
    })
    this.#channel.initializeListeners()
    await this.#channel.setUser(userId)
  }

  /** Lets the schedule look what is due, some time later. */
  async look(minutes = 0, userId = 'anna'): Promise<void> {
    this.now += minutes * 60_000
    await this.#channel.setUser(userId)
  }

  /** The signed-in person begins to leave. */
  stop(): void {
    this.#channel.stop()
  }

  pressNotice(): void {
    this.#pressNotice()
  }

  schedule(creation: Partial<ScheduledTaskCreation> & Pick<ScheduledTaskCreation, 'schedule'>) {
    return invokeFromPage('scheduled-tasks-create', [{ input, ...creation }])
  }

  async tasks() {
    const { items } = await invokeFromPage('scheduled-tasks-page', [{ offset: 0, limit: 10_000 }])
    return items
  }

  /** The assistant tells something of the run that it has. */
  tell<Channel extends WorkflowEvent['channel']>(
    channel: Channel,
    payload: Extract<WorkflowEvent, { channel: Channel }>['payload'],
  ): void {
    for (const listener of this.#observers)
      listener({ runId: this.#runId ?? '', channel, payload } as WorkflowEvent)
  }

  /** The run of the assistant ends. */
  async endRun(how: Partial<WorkflowStatusUpdate> = {}, sessionId: string | null = 'session'): Promise<void> {
    const status = { requestId: this.#runId ?? '', status: 'completed', timestamp: 0, ...how } as const
    this.tell(how.errorCode ? 'workflow-error' : 'workflow-status', status)
    this.tell('workflow-active-session', { sessionId, isRunning: false })
    this.#runId = null
    await this.#whenNoted()
  }

  /** Changes wait for what was noted before them. */
  async #whenNoted(): Promise<void> {
    await invokeFromPage('scheduled-tasks-delete', ['unknown'])
  }

  #takeRun({ runId }: ScheduledRunRequest): void {
    if (this.panel === 'is busy')
      sendFromPage('scheduled-run-refused', [{ runId, reason: 'busy' }], undefined, this.#panelPage)
    if (this.panel !== 'starts') return
    this.#runId = runId
    this.tell('workflow-active-session', { sessionId: 'session', isRunning: true })
  }

  end(): void {
    this.#channel?.stop()
  }
}
