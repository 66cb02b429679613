import { sendToRenderer } from '#main/shell/ipc'
import type { ArgumentsOf, Channel, IpcMessagesToWindow } from '#shared/ipc'
import type { HubServices } from '../services.ts'

/** Tells the main window and the panel, as far as they are there. */
export const broadcastToAllWindows = <Name extends Channel<IpcMessagesToWindow>>(
  { windowManagementService }: Pick<HubServices, 'windowManagementService'>,
  channel: Name,
  ...args: ArgumentsOf<IpcMessagesToWindow, Name>
): void => {
  sendToRenderer(windowManagementService.mainWindow, channel, ...args)
  sendToRenderer(windowManagementService.panelWindow, channel, ...args)
}
