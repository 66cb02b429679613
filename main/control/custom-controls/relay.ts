import type { BrowserWindow } from 'electron'
import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'

interface RelayWindows {
  readonly mainWindow: BrowserWindow | null
  readonly commandWindow: BrowserWindow | null
}

/** Passes on what one window has to tell another about controls. */
export const relayControlMessages = (windows: RelayWindows): void => {
  onIpcEvent('controls-remote-command', (_event, command) =>
    sendToRenderer(windows.mainWindow, 'controls-remote-command', command),
  )
  for (const notice of ['controls-profile-changed', 'controls-profile-followed'] as const)
    onIpcEvent(notice, (_event, name) => sendToRenderer(windows.commandWindow, notice, name))
}
