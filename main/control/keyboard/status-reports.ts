import { type MainWindow, type PanelWindow, tellWindows } from '#main/shell/ipc'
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

  /** Has the next status sent also when it is the same as the last one. */
  forget(): void {
    this.#hasReportedUnavailable = false
    this.#reportedReason = 'worker'
  }

  /** Returns whether there was a window that could receive the status. */
  #send(status: KeyboardWorkerStatus): boolean {
    tellWindows(this.#windows, 'keyboard-status', status)
    return [this.#windows.panelWindow, this.#windows.mainWindow].some(
      (window) => window !== null && !window.isDestroyed(),
    )
  }
}
