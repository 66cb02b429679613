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
      const run = this.queuedScheduledTrigger
      this.queuedScheduledTrigger = null
      if (run) sendToRenderer(windows.panelWindow, 'workflow-run-scheduled', run)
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
      sendToRenderer(panel, 'workflow-run-scheduled', run)
      return
    }
    this.queuedScheduledTrigger = run
    if (!panel) this.#createPanel()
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

  #createPanel(): void {
    const deviceId = this.#parts.ownDeviceId()
    this.panelSchedulerReady = false
    if (deviceId) this.#parts.windows.createPanelWindow(ownPanelRoute(deviceId))
  }
}
