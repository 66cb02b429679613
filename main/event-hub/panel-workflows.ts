import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { ownPanelRoute, type WindowManagementService } from '#main/shell/windows'
import type { ScheduledRunRequest } from '#shared/schedule'

interface PanelWorkflowsParts {
  readonly windows: Pick<
    WindowManagementService,
    'panelWindow' | 'panelWindowCloseHandlers' | 'showPanelWindow' | 'createPanelWindow' | 'whenPanelListens'
  >
  /** This computer's own device, which a new panel controls. */
  ownDeviceId(): string | undefined
}

/** Has the panel run workflows that nobody started there. It is opened for them when it isn't there. */
export class PanelWorkflows {
  readonly #parts: PanelWorkflowsParts
  /** The panel's page takes scheduled runs. */
  panelSchedulerReady = false
  /** The newest one waits until it does. */
  queuedScheduledTrigger: ScheduledRunRequest | null = null
  /** Scheduled runs that some panel was given, with whether that one is still there. */
  readonly #delivered = new Map<string, boolean>()

  constructor(parts: PanelWorkflowsParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    const { windows } = this.#parts
    windows.panelWindowCloseHandlers.push(() => {
      this.panelSchedulerReady = false
      this.#loseRuns()
    })
    onIpcEvent('workflow-runner-ready', ({ sender }) => {
      if (sender !== windows.panelWindow?.webContents) return
      this.panelSchedulerReady = true
      // Its page may have been loaded anew, and knows nothing of what the one before did.
      this.#loseRuns()
      const run = this.queuedScheduledTrigger
      this.queuedScheduledTrigger = null
      if (run) this.#tellRun(run)
    })
  }

  /** Somebody said it here. A panel that is open leaves the keyboard where it is. */
  startSpokenWorkflow(goal: string): void {
    const prompt = goal.trim()
    if (!prompt) return
    if (this.#hasPanel) this.#tellGoal(prompt)
    else this.startRemoteWorkflow(prompt)
  }

  startRemoteWorkflow(goal: string): void {
    if (!this.#parts.windows.showPanelWindow()) this.#createPanel()
    if (this.#hasPanel) this.#tellGoal(goal)
  }

  deliverScheduledRun(run: ScheduledRunRequest): void {
    const { panelWindow } = this.#parts.windows
    const panel = panelWindow?.isDestroyed() ? null : panelWindow
    if (panel && this.panelSchedulerReady && !panel.webContents.isLoadingMainFrame()) {
      this.#tellRun(run)
      return
    }
    this.queuedScheduledTrigger = run
    // Nobody has asked for it just now, so people go on where they are.
    if (!panel) this.#createPanel({ takesKeyboard: false })
  }

  /** Undefined for a run that another one has replaced before the panel came. */
  stateOfScheduledRun(runId: string): 'waiting' | 'delivered' | 'lost' | undefined {
    if (this.queuedScheduledTrigger?.runId === runId) return 'waiting'
    const isThere = this.#delivered.get(runId)
    if (isThere === undefined) return undefined
    return isThere ? 'delivered' : 'lost'
  }

  /** Nobody waits for the run any more. */
  withdrawScheduledRun(runId: string): void {
    if (this.queuedScheduledTrigger?.runId === runId) this.queuedScheduledTrigger = null
    this.#delivered.delete(runId)
  }

  /** Drops the runs that waited for the panel of the last user. */
  forget(): void {
    this.queuedScheduledTrigger = null
  }

  get #hasPanel(): boolean {
    return this.#parts.windows.panelWindow?.isDestroyed() === false
  }

  #tellGoal(prompt: string): void {
    const { windows } = this.#parts
    windows.whenPanelListens(() => sendToRenderer(windows.panelWindow, 'workflow-start-goal', { prompt }))
  }

  #tellRun(run: ScheduledRunRequest): void {
    this.#delivered.set(run.runId, true)
    sendToRenderer(this.#parts.windows.panelWindow, 'workflow-run-scheduled', run)
  }

  #loseRuns(): void {
    for (const runId of this.#delivered.keys()) this.#delivered.set(runId, false)
  }

  #createPanel({ takesKeyboard = true } = {}): void {
    const deviceId = this.#parts.ownDeviceId()
    this.panelSchedulerReady = false
    if (deviceId) this.#parts.windows.createPanelWindow(ownPanelRoute(deviceId, takesKeyboard))
  }
}
