import {
  type BrowserStripWindow,
  type CommandWindow,
  type MainWindow,
  type PanelWindow,
  sendToRenderer,
} from '#main/shell/ipc'
import { publish } from '#shared/events/main'
import type { ControlResult } from '#shared/ipc'

export interface AppWindows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
  readonly commandWindow: CommandWindow | null
  readonly browserWindow: BrowserStripWindow | null
  showMainWindow(): void
  /** Shows the in-app browser, which opens with that when it isn't there. */
  createBrowserWindow(): void
}

/** Tells people how a control went: they see it in the command feed and in the panel, and can hear it. */
export const sendCommandResult = (windows: AppWindows | null, result: ControlResult): void => {
  publish('commandOutputResult', { success: result.state === 'success' })
  for (const window of [windows?.commandWindow, windows?.panelWindow])
    sendToRenderer(window, 'control-result', result)
}
