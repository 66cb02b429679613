import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { invokeFromRenderer } from '#renderer/messaging'
import { globalVirtualController } from '#shared/command-engine'
import { isRemoteDevice } from '../device/index.ts'

/**
 * Ends what earlier commands still do on the device that the panel controls, and lets go of its keys. What is being typed
 * or written on this computer isn't meant: whoever pauses voice, or turns it on, has stopped no text.
 */
export const endCommands = async (): Promise<void> => {
  const { id: deviceId, currentProfile } = useCurrentDeviceStore.getState()
  if (!deviceId) return
  globalVirtualController?.endMacros()
  await invokeFromRenderer('output-perform', { type: 'end-commands' }).catch(() => false)
  if (isRemoteDevice() && currentProfile)
    await useDeviceStore.getState().stopAllOutputs(deviceId, currentProfile)
}
