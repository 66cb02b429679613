import type { BrowserWindow } from 'electron'
import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { LocalDeviceControlIds } from '#shared/commands'

interface RelayWindows {
  readonly mainWindow: BrowserWindow | null
  readonly panelWindow: BrowserWindow | null
  readonly commandWindow: BrowserWindow | null
}

/** Passes on what one window has to tell another about controls. */
export const relayControlMessages = (windows: RelayWindows): void => {
  onIpcEvent('controls-remote-command', (_event, command) =>
    sendToRenderer(windows.mainWindow, 'controls-remote-command', command),
  )
  onIpcEvent('controls-profile-unknown', (_event, additionalText) =>
    sendToRenderer(windows.panelWindow, 'control-result', {
      state: 'error',
      commandId: LocalDeviceControlIds.NorvantaChangeProfile,
      additionalText,
    }),
  )
  for (const notice of ['controls-profile-changed', 'controls-profile-followed'] as const)
    onIpcEvent(notice, (_event, name) => sendToRenderer(windows.commandWindow, notice, name))
}
