import { type MainWindow, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import type { KeyboardWorkerStatus } from '#shared/outputs'

interface StatusWindows {
  readonly panelWindow: PanelWindow | null
  readonly mainWindow: MainWindow | null
}

type Reason = KeyboardWorkerStatus['reason']

/** Tells the windows whether keys and mouse can be used. What no window heard is told again. */
export class StatusReports {
  readonly #windows: StatusWindows
  #hasReportedUnavailable = false
  #reportedReason: Reason = 'worker'

  constructor(windows: StatusWindows) {
    this.#windows = windows
  }

  get reportedReason(): Reason {
    return this.#reportedReason
  }

  get hasReportedUnavailable(): boolean {
    return this.#hasReportedUnavailable
  }

  unavailable(isRecovering: boolean, reason: Reason = 'worker'): void {
    // A missing permission outranks the worker, which is no use without it.
    if (
      this.#hasReportedUnavailable &&
      (this.#reportedReason === 'permission' || this.#reportedReason === reason)
    )
      return
    this.#reportedReason = reason
    this.#hasReportedUnavailable = this.#send({ status: 'unavailable', isRecovering, reason })
  }

  workerRecovered(): void {
    if (this.#reportedReason !== 'permission') this.recovered()
  }

  recovered(): void {
    if (!this.#hasReportedUnavailable) return
    this.forget()
    this.#send({ status: 'ready', isRecovering: false, reason: 'worker' })
  }

  /** The next one is told whatever was told before. */
  forget(): void {
    this.#hasReportedUnavailable = false
    this.#reportedReason = 'worker'
  }

  /** Whether there was a window to hear it. */
  #send(status: KeyboardWorkerStatus): boolean {
    const windows = [this.#windows.panelWindow, this.#windows.mainWindow]
    for (const window of windows) sendToRenderer(window, 'keyboard-status', status)
    return windows.some((window) => window !== null && !window.isDestroyed())
  }
}
