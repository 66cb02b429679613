import type { BrowserWindow } from 'electron'
import { sendToRenderer } from '#main/shell/ipc'
import type { KeyboardWorkerStatus } from '#shared/outputs'

interface StatusWindows {
  readonly panelWindow: BrowserWindow | null
  readonly mainWindow: BrowserWindow | null
}

type Reason = KeyboardWorkerStatus['reason']

/** Tells the windows whether keys and mouse can be used. What no window heard is told again. */
export class StatusReports {
  readonly #windows: StatusWindows
  #isUnavailable = false
  #reason: Reason = 'worker'

  constructor(windows: StatusWindows) {
    this.#windows = windows
  }

  get reason(): Reason {
    return this.#reason
  }

  get isUnavailable(): boolean {
    return this.#isUnavailable
  }

  unavailable(isRecovering: boolean, reason: Reason = 'worker'): void {
    // A missing permission outranks the worker, which is no use without it.
    if (this.#isUnavailable && (this.#reason === 'permission' || this.#reason === reason)) return
    this.#reason = reason
    this.#isUnavailable = this.#send({ status: 'unavailable', isRecovering, reason })
  }

  workerRecovered(): void {
    if (this.#reason !== 'permission') this.recovered()
  }

  recovered(): void {
    if (!this.#isUnavailable) return
    this.forget()
    this.#send({ status: 'ready', isRecovering: false, reason: 'worker' })
  }

  /** The next one is told whatever was told before. */
  forget(): void {
    this.#isUnavailable = false
    this.#reason = 'worker'
  }

  /** Whether there was a window to hear it. */
  #send(status: KeyboardWorkerStatus): boolean {
    const windows = [this.#windows.panelWindow, this.#windows.mainWindow]
    for (const window of windows) sendToRenderer(window, 'keyboard-status', status)
    return windows.some((window) => window !== null && !window.isDestroyed())
  }
}
