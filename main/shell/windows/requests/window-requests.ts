import type { BrowserWindow, SystemPreferences } from 'electron'
import { reportProblem } from '#main/node'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { Theme } from '#shared/ipc'
import { systemClock } from '#shared/lib'
import { closeList } from '../behaviour/close-list.ts'
import { hasFocus } from '../behaviour/window-pages.ts'
import type { WindowManagementService } from '../window-management-service.ts'
import { pressSettled } from './focus-return.ts'

/** What a double-click on the title bar does; macOS lets people choose. */
const actOnDoubleClick = (window: BrowserWindow, macAction: string | undefined): void => {
  if (macAction === 'None') return
  if (macAction === 'Minimize') window.minimize()
  else if (window.isMaximized()) window.unmaximize()
  else window.maximize()
}

const plainValues = (record: Record<string, unknown>): Record<string, string | number | boolean> =>
  Object.fromEntries(
    Object.entries(record).flatMap(([name, value]) =>
      typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
        ? [[name, value]]
        : [],
    ),
  )

const text = (value: unknown): string => (typeof value === 'string' ? value : '')

/** So long a page may take on a busy system to tell of a press. */
const HEARD_LATE_MS = 100

/** Answers what any window asks about itself from its first moment on. */
export const registerWindowRequests = (
  windows: WindowManagementService,
  settings: { getTheme(): Theme },
  platform: NodeJS.Platform,
  systemPreferences: SystemPreferences,
): void => {
  handleIpcInvoke('shell-get-theme', () => settings.getTheme())
  handleIpcInvoke('shell-get-zoom-factor', ({ sender }) => sender.getZoomFactor())
  const focused = () =>
    [windows.mainWindow, windows.panelWindow, windows.commandWindow, windows.browserWindow].find(hasFocus)
  handleIpcInvoke('shell-is-focused', ({ sender }) => focused()?.webContents === sender)
  handleIpcInvoke('shell-is-any-focused', () => focused() !== undefined)
  handleIpcInvoke('shell-close-list', () => closeList(windows.focusedWindow))
  handleIpcInvoke('shell-take-sign-in-failure', () => windows.takeSignInFailure())
  onIpcEvent('shell-press-ignored', async ({ sender }, afterMs) => {
    const firstAt = systemClock.now() - afterMs - HEARD_LATE_MS
    const { mainWindow, panelWindow, browserWindow } = windows
    // The press that has brought it here may be heard of first.
    await pressSettled({ mainWindow, panelWindow })
    const window = [mainWindow, panelWindow, browserWindow].find((one) => one?.webContents === sender)
    if (window && windows.hasLostKeyboardSince(firstAt, window)) windows.leave(window)
  })
  onIpcEvent('shell-title-bar-double-click', ({ sender }) => {
    const window = [windows.mainWindow, windows.browserWindow].find((one) => one?.webContents === sender)
    const macAction =
      platform === 'darwin'
        ? systemPreferences.getUserDefault('AppleActionOnDoubleClick', 'string')
        : undefined
    if (window) actOnDoubleClick(window, macAction)
  })
  onIpcEvent('shell-report-problem', (_event, problem) => {
    const { message, stack, componentStack, details } = problem
    const extra = plainValues({ ...details, stack, componentStack })
    reportProblem({ message: text(message), ...(Object.keys(extra).length > 0 && { extra }) })
  })
}
