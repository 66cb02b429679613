import { useEffect } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { actInProgram } from '#renderer/controls/commands'
import { sendFromRenderer } from '#renderer/messaging'
import { publish, subscribe } from '#shared/events'
import { useDesktopPanelStore } from '../store/index.ts'
import { isRemoteDevice } from './use-is-remote-device.ts'

/** Hands a command to the device that the panel controls; false when that is this computer. */
const sendToRemoteDevice = (command: string): boolean => {
  const { id: deviceId } = useCurrentDeviceStore.getState()
  if (!deviceId || !isRemoteDevice()) return false
  sendFromRenderer('controls-remote-command', { deviceId, command })
  return true
}

const followRemoteCommands = () =>
  subscribe('remoteDeviceCommand', ({ command }) => void sendToRemoteDevice(command))

/** Sends on what face and head command on another device. */
export const useRemoteDeviceCommands = (): void => useEffect(followRemoteCommands, [])

/** Runs a command of the current profile that was pressed in the panel. False when no program could take it. */
export const executePanelCommand = async (command: string | undefined): Promise<boolean> => {
  const { id: deviceId, deviceTypeId, tryDeviceCommand } = useCurrentDeviceStore.getState()
  if (!command || !deviceId) return false
  if (sendToRemoteDevice(command)) return true
  sendFromRenderer('usage-feature-used', { featureName: 'hotkey_control_press', deviceTypeId })
  useDesktopPanelStore.getState().setIsHotkeysOpen(true)
  return actInProgram(async () => {
    await tryDeviceCommand(command)
    publish('hotkeyCommand', { command })
  })
}
