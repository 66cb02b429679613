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
  /** A run that no panel has started yet. Whichever panel comes next gets it. */
  queuedScheduledTrigger: ScheduledRunRequest | null = null

  constructor(parts: PanelWorkflowsParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    const { windows } = this.#parts
    windows.panelWindowCloseHandlers.push(() => {
      this.panelSchedulerReady = false
    })
    onIpcEvent('workflow-runner-ready', ({ sender }) => {
      if (sender !== windows.panelWindow?.webContents) return
      this.panelSchedulerReady = true
      this.#tellRun()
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
    this.queuedScheduledTrigger = run
    // Nobody has asked for it just now, so people go on where they are.
    if (!panel) this.#createPanel({ takesKeyboard: false })
    else if (this.panelSchedulerReady && !panel.webContents.isLoadingMainFrame()) this.#tellRun()
  }

  /** The run has been started, or nobody waits for it any more. */
  withdrawScheduledRun(): void {
    this.queuedScheduledTrigger = null
  }

  get #hasPanel(): boolean {
    return this.#parts.windows.panelWindow?.isDestroyed() === false
  }

  #tellGoal(prompt: string): void {
    const { windows } = this.#parts
    windows.whenPanelListens(() => sendToRenderer(windows.panelWindow, 'workflow-start-goal', { prompt }))
  }

  #tellRun(): void {
    const run = this.queuedScheduledTrigger
    if (run) sendToRenderer(this.#parts.windows.panelWindow, 'workflow-run-scheduled', run)
  }

  #createPanel({ takesKeyboard = true } = {}): void {
    const deviceId = this.#parts.ownDeviceId()
    this.panelSchedulerReady = false
    if (deviceId) this.#parts.windows.createPanelWindow(ownPanelRoute(deviceId, takesKeyboard))
  }
}
