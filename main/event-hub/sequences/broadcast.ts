import { type MainWindow, type MessagesOf, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import type { ArgumentsOf, Channel } from '#shared/ipc'
import type { HubServices } from '../services.ts'

type BothWindows = MessagesOf<MainWindow | PanelWindow>

/** Tells the main window and the panel, as far as they are there. */
export const broadcastToAllWindows = <Name extends Channel<BothWindows>>(
  { windowManagementService }: Pick<HubServices, 'windowManagementService'>,
  channel: Name,
  ...args: ArgumentsOf<BothWindows, Name>
): void => {
  sendToRenderer(windowManagementService.mainWindow, channel, ...args)
  sendToRenderer(windowManagementService.panelWindow, channel, ...args)
}
