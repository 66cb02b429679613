import { sendToRenderer } from '#main/shell/ipc'
import type { ArgumentsOf, Channel, IpcMessagesToWindow } from '#shared/ipc'
import type { HubServices } from './services.ts'

/** Tells the main window and the panel, as far as they are there. */
export const broadcastToAllWindows = <Name extends Channel<IpcMessagesToWindow>>(
  { windows }: Pick<HubServices, 'windows'>,
  channel: Name,
  ...args: ArgumentsOf<IpcMessagesToWindow, Name>
): void => {
  sendToRenderer(windows.mainWindow, channel, ...args)
  sendToRenderer(windows.panelWindow, channel, ...args)
}
