import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { WebContents } from 'electron'
import { FakeEncryption, forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import type { ScheduledRunRequest, ScheduledRunResult, ScheduledTaskCreation } from '#shared/schedule'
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
  isAssistantBusy = false
  /** What the panel was given, from the beginning. */
  readonly delivered: ScheduledRunRequest[] = []
  /** Title and text of what people were told. */
  readonly notices: string[] = []
  /** How the panel stands to its runs. */
  panelState: 'waiting' | 'delivered' | 'lost' | undefined = 'delivered'
  #pressNotice = () => {}
  openedPages = 0
  readonly #panel = {} as WebContents
  #channel!: ScheduleChannel

  constructor(readonly folder = mkdtempSync(join(tmpdir(), 'norvanta-schedule-'))) {}

  /** Starts the application, or starts it again after it was killed. */
  async start(userId: string | null = 'anna'): Promise<void> {
    this.#channel?.stop()
    forgetListeners()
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
      windows: { mainWindow: null, panelWindow: { webContents: this.#panel } as never },
      tasks: new ScheduledTasksService({
        baseDir: join(this.folder, 'tasks'),
        encryption: new FakeEncryption(),
      }),
      notifier: new ScheduledTaskNotifier({
        Notification: Notification as never,
        openScheduledTasksPage: () => this.openedPages++,
      }),
      panel: {
        deliverScheduledRun: (run) => void this.delivered.push(run),
        stateOfScheduledRun: () => this.panelState,
        withdrawScheduledRun: () => undefined,
      },
      isAssistantBusy: () => this.isAssistantBusy,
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

  /** The panel tells the end of the run that it was given last. */
  async endRun(result: Partial<ScheduledRunResult> = {}): Promise<void> {
    const { taskId = '', runId = '' } = this.delivered.at(-1) ?? {}
    sendFromPage(
      'scheduled-run-result',
      [{ taskId, runId, status: 'success', ...result }],
      undefined,
      this.#panel,
    )
    await this.tasks()
  }

  end(): void {
    this.#channel?.stop()
  }
}
