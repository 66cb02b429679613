import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { ownPanelRoute, type WindowManagementService } from '#main/shell/windows'
import type { ScheduledRunRequest } from '#shared/ipc'
import { type Clock, systemClock } from '#shared/lib'

/** What a page that has just loaded needs until somebody in it listens. */
const PAGE_START_MS = 500

interface PanelWorkflowsParts {
  readonly windows: Pick<
    WindowManagementService,
    'panelWindow' | 'panelWindowCloseHandlers' | 'showPanelWindow' | 'createPanelWindow' | 'whenPanelListens'
  >
  /** This computer's own device, which a new panel controls. */
  ownDeviceId(): string | undefined
  readonly clock?: Clock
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
    const { windows } = this.#parts
    const prompt = goal.trim()
    if (!prompt) return
    if (!windows.panelWindow || windows.panelWindow.isDestroyed()) this.startRemoteWorkflow(prompt)
    else
      windows.whenPanelListens(() => sendToRenderer(windows.panelWindow, 'workflow-start-goal', { prompt }))
  }

  startRemoteWorkflow(goal: string): void {
    const { windows, clock = systemClock } = this.#parts
    const wasThere = windows.showPanelWindow()
    if (!wasThere) this.#createPanel()
    const panel = windows.panelWindow
    if (!panel || panel.isDestroyed()) return
    const start = () => sendToRenderer(panel, 'workflow-start-goal', { prompt: goal })
    if (wasThere && !panel.webContents.isLoadingMainFrame()) start()
    else panel.webContents.once('did-finish-load', () => clock.after(PAGE_START_MS, start))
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

  #createPanel(): void {
    const deviceId = this.#parts.ownDeviceId()
    this.panelSchedulerReady = false
    if (deviceId) this.#parts.windows.createPanelWindow(ownPanelRoute(deviceId))
  }
}
