import { useCurrentDeviceStore } from '#renderer/controls'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { globalVirtualController } from '#shared/command-engine'
import { StopAllOutputsCommand } from '#shared/commands'
import { isRemoteDevice } from '../device/index.ts'

/**
 * Ends what earlier commands still do on the device that the panel controls, and lets go of its keys. What is being typed
 * or written on this computer isn't meant: whoever pauses voice, or turns it on, has stopped no text. Nobody waits for
 * another device, which may be out of reach.
 */
export const endCommands = async (): Promise<void> => {
  const { id: deviceId } = useCurrentDeviceStore.getState()
  if (!deviceId) return
  globalVirtualController?.endMacros()
  if (isRemoteDevice())
    sendFromRenderer('controls-remote-command', { deviceId, command: StopAllOutputsCommand })
  await invokeFromRenderer('output-perform', { type: 'end-commands' }).catch(() => false)
}
