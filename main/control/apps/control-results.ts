import type { BrowserWindow } from 'electron'
import { sendToRenderer } from '#main/shell/ipc'
import { publish } from '#shared/events'
import type { ControlResult } from '#shared/ipc'

export interface AppWindows {
  readonly mainWindow: BrowserWindow | null
  readonly panelWindow: BrowserWindow | null
  readonly commandWindow: BrowserWindow | null
}

/** Tells people how a control went: the command feed shows it, and it can be heard. */
export const sendCommandResult = (windows: AppWindows | null, result: ControlResult): void => {
  publish('commandOutputResult', { success: result.state === 'success' })
  sendToRenderer(windows?.commandWindow, 'control-result', result)
}
