import type { GlobalCustomControlsService } from '#main/control/custom-controls'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import { LocalDeviceControlIds, RemoteDeviceControlIds } from '#shared/commands'
import type { DeviceControlsService } from './device-controls-service.ts'

/** Opens, closes and puts programs aside for whoever asks: a control that was fired, or a window. */
export const answerAppRequests = (
  apps: DeviceControlsService,
  controls: GlobalCustomControlsService,
): void => {
  const withName = (act: (name: string) => unknown) => (name: string) => (name ? act(name) : undefined)
  controls.handle(RemoteDeviceControlIds.NorvantaOpenApp, withName(apps.openApp))
  controls.handle(LocalDeviceControlIds.NorvantaCloseApp, withName(apps.closeApp))
  controls.handle(LocalDeviceControlIds.NorvantaMinimizeApp, apps.minimizeApp)
  controls.handle(LocalDeviceControlIds.NorvantaMaximizeApp, apps.maximizeApp)
  controls.handle(LocalDeviceControlIds.NorvantaCloseFocusedApp, apps.closeFocusedApp)

  handleIpcInvoke('apps-is-installed', (_event, name) => apps.isInstalledAppName(name))
  // A failure isn't reported: a window that asks does something else with the name of a missing program.
  handleIpcInvoke('apps-open', (_event, name) => apps.openApp(name, false))
  // The service has reported a failure by now.
  onIpcEvent('apps-send-installed', () => void apps.sendInstalledAppNames().catch(() => undefined))
}
