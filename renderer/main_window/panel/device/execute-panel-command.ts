import { useCurrentDeviceStore } from '#renderer/controls'
import { sendFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'
import { useDesktopPanelStore } from '../store/index.ts'
import { actInProgram } from './act-in-program.ts'
import { isRemoteDevice } from './use-is-remote-device.ts'

/** Runs a command of the current profile that was pressed in the panel. */
export const executePanelCommand = async (command: string | undefined): Promise<void> => {
  const { id: deviceId, deviceTypeId, tryDeviceCommand } = useCurrentDeviceStore.getState()
  if (!command || !deviceId) return
  if (isRemoteDevice()) return sendFromRenderer('controls-remote-command', { deviceId, command })
  sendFromRenderer('usage-feature-used', { featureName: 'hotkey_control_press', deviceTypeId })
  useDesktopPanelStore.getState().setIsHotkeysOpen(true)
  await actInProgram(async () => {
    await tryDeviceCommand(command)
    publish('hotkeyCommand', { command })
  })
}
