import { useEffect } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { actInProgram, isClickOnTheSpot } from '#renderer/controls/commands'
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

/** So long after a control has clicked, that click may still arrive. */
const OWN_CLICK_MS = 2000
let lastClick = { command: '', at: Number.NEGATIVE_INFINITY }

/** Whether a control that clicks was pressed by its own click: the pointer still rests on it, and it would go on for ever. */
const isOwnClick = (command: string, isByPointer: boolean): boolean => {
  const { currentProfile } = useCurrentDeviceStore.getState()
  const isHere = document.documentElement.matches(':hover')
  if (!currentProfile || !isHere || !isClickOnTheSpot(command, currentProfile)) return false
  const at = performance.now()
  if (isByPointer && lastClick.command === command && at - lastClick.at < OWN_CLICK_MS) return true
  lastClick = { command, at }
  return false
}

/** Runs a command of the current profile that was pressed in the panel. False when no program could take it. */
export const executePanelCommand = async (
  command: string | undefined,
  isByPointer = false,
): Promise<boolean> => {
  const { id: deviceId, deviceTypeId, tryDeviceCommand } = useCurrentDeviceStore.getState()
  if (!command || !deviceId) return false
  if (sendToRemoteDevice(command) || isOwnClick(command, isByPointer)) return true
  sendFromRenderer('usage-feature-used', { featureName: 'hotkey_control_press', deviceTypeId })
  useDesktopPanelStore.getState().setIsHotkeysOpen(true)
  return actInProgram(async () => {
    await tryDeviceCommand(command)
    publish('hotkeyCommand', { command })
  })
}
