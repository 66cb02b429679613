import type { Notification } from 'electron'
import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { WindowManagementService } from '../window-management-service.ts'
import { type NotificationMaker, notify } from './notify.ts'

interface NoticeServices {
  readonly windows: Pick<WindowManagementService, 'panelWindow'>
  readonly Notification: NotificationMaker
}

/**
 * Has the system tell people in any program what is new in the panel, as long as they aren't there. A press on it
 * brings them to the panel.
 */
export const registerNotices = ({ windows, Notification }: NoticeServices): void => {
  let shown: Notification | null = null
  onIpcEvent('shell-notify', ({ sender }, notice) => {
    const { panelWindow } = windows
    if (!panelWindow || sender !== panelWindow.webContents) return
    shown?.close()
    shown = null
    if (!notice || panelWindow.isFocused()) return
    shown = notify(Notification, {
      ...notice,
      isSilent: true,
      onClick: () => sendToRenderer(windows.panelWindow, 'shell-toggle-panel', 'write'),
    })
  })
}
