import type { Notification } from 'electron'
import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { WindowManagementService } from '../window-management-service.ts'
import { type NotificationMaker, notify } from './notify.ts'

interface NoticeServices {
  readonly isReadAloud: () => boolean
  readonly windows: Pick<WindowManagementService, 'panelWindow'>
  readonly Notification: NotificationMaker
}

/**
 * Has the system tell people in any program what is new in the panel, as long as they aren't there. A press on it
 * brings them to the panel.
 */
export const registerNotices = ({ windows, Notification, isReadAloud }: NoticeServices): void => {
  let shown: Notification | null = null
  const showPanel = () => sendToRenderer(windows.panelWindow, 'shell-toggle-panel', 'write')
  onIpcEvent('shell-notify', ({ sender }, notice) => {
    const { panelWindow } = windows
    if (!panelWindow || sender !== panelWindow.webContents) return
    shown?.close()
    shown = null
    if (!notice || panelWindow.isFocused()) return
    shown = notify(Notification, {
      ...notice,
      isSilent: true,
      onClick: showPanel,
    })
  })
  // Others see it in the panel, and what waits for them there stays told.
  onIpcEvent('shell-read-out', (_event, text) => {
    if (isReadAloud() && !windows.panelWindow?.isFocused())
      notify(Notification, { title: text, text: '', isSilent: true, onClick: showPanel })
  })
}
