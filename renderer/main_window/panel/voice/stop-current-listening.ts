import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'

/** Ends whatever earlier commands still do on the device that the panel controls. */
export const stopCurrentListening = async (): Promise<void> => {
  const { id: deviceId, currentProfile, stopAllOutputs } = useCurrentDeviceStore.getState()
  if (!deviceId) return
  await stopAllOutputs()
  if (currentProfile) await useDeviceStore.getState().stopAllOutputs(deviceId, currentProfile)
}
