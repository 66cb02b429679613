import type { WebContents } from 'electron'
import { handleIpcInvoke, onIpcEvent, sendToRenderer } from '#main/shell/ipc'
import type { PanelLaunch } from '#shared/ipc'
import { REFOCUS_MAIN, type WindowManagementService } from '../window-management-service.ts'
import { pressSettled } from './focus-return.ts'

interface PanelServices {
  readonly windows: WindowManagementService
  /** Tells this computer's own device, which a new panel controls. */
  ownDeviceId(): string | undefined
  returnFocus(appName: string | null): Promise<boolean>
}

/** Where a panel begins that this process opens by itself: with this computer's own device. */
export const ownPanelRoute = (deviceId: string, takesKeyboard = true): string =>
  `/overlay/devices/${deviceId}/panel?noToolbar=true${takesKeyboard ? '' : `&${REFOCUS_MAIN}`}`

/** Answers what the panel needs of its window, and those who want the panel. */
export const registerPanelRequests = ({ windows, ownDeviceId, returnFocus }: PanelServices): void => {
  let controlled: { readonly panel: WebContents; readonly deviceId: string } | null = null
  let waitingLaunch: PanelLaunch | null = null
  let isLeaving = false
  const isPanel = (sender: WebContents) => sender === windows.panelWindow?.webContents
  windows.panelWindowCloseHandlers.push(() => {
    controlled = null
  })

  onIpcEvent('panel-solid-areas', ({ sender }, areas) => {
    if (isPanel(sender)) windows.setSolidPanelAreas(areas)
  })

  onIpcEvent('panel-listens', ({ sender }) => {
    if (isPanel(sender)) windows.beginPanelHearing()
  })
  handleIpcInvoke('panel-blur', (_event, appName) => returnFocus(appName))
  onIpcEvent('panel-focus', () => {
    isLeaving = false
    windows.showPanelWindow()
  })
  onIpcEvent('panel-leave', async ({ sender }) => {
    const { panelWindow } = windows
    if (!panelWindow || !isPanel(sender)) return
    isLeaving = true
    // The press that folds the panel may bring it the keyboard only now.
    await pressSettled({ panelWindow, mainWindow: null })
    if (isLeaving && !panelWindow.isDestroyed() && panelWindow.isFocused()) panelWindow.blur()
    isLeaving = false
  })

  // A panel may say something after it began to close, which counts for no other.
  handleIpcInvoke('panel-device', () =>
    controlled && isPanel(controlled.panel) ? controlled.deviceId : null,
  )
  onIpcEvent('panel-device-switched', ({ sender }, deviceId) => {
    if (!isPanel(sender)) return
    controlled = { panel: sender, deviceId }
    sendToRenderer(windows.mainWindow, 'panel-device-switched', deviceId)
  })
  onIpcEvent('panel-running-states', ({ sender }, states) => {
    if (isPanel(sender)) sendToRenderer(windows.mainWindow, 'panel-running-states', states)
  })

  onIpcEvent('panel-launch', (_event, launch) => {
    waitingLaunch = launch
    isLeaving = false
    const deviceId = ownDeviceId()
    // Voice and face work in the window that has the keyboard, where the person was. What they dictate needs a field.
    const takesKeyboard = launch.dictation === true || !(launch.startVoice || launch.startCamera)
    if (!windows.showPanelWindow({ takesKeyboard }) && deviceId)
      windows.createPanelWindow(ownPanelRoute(deviceId, takesKeyboard))
    sendToRenderer(windows.panelWindow, 'panel-launched')
  })
  handleIpcInvoke('panel-take-launch', () => {
    const launch = waitingLaunch
    waitingLaunch = null
    return launch
  })

  onIpcEvent('shell-show-route', (_event, route) => windows.showMainWindow(route))
}
