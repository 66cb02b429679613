import type { Notification, NotificationConstructorOptions } from 'electron'
import { createLogger } from '#main/node'
import { onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import { firstCharacters } from '#shared/lib'
import type { WindowManagementService } from '../window-management-service.ts'

const logger = createLogger('[WINDOWS]:')
/** Systems show no more of a notification, and some refuse a long one. */
const LONGEST_TEXT = 300

interface NoticeServices {
  readonly windows: Pick<WindowManagementService, 'panelWindow'>
  readonly Notification: new (options: NotificationConstructorOptions) => Notification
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
    const { title, text } = notice
    const isWhole = text.length <= LONGEST_TEXT
    const body = isWhole ? text : `${firstCharacters(text, LONGEST_TEXT)}…`
    shown = new Notification({ title, body, silent: true })
    shown.on('click', () => sendToRenderer(windows.panelWindow, 'shell-toggle-panel', 'write'))
    shown.on('failed', (_event, reason) => logger.warn('The system shows no notification:', reason))
    shown.show()
  })
}
