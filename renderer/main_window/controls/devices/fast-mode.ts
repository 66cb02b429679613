import { onRendererEvent } from '#renderer/messaging'
import { useDeviceStore } from './device-store.ts'

/** Lets the recogniser of the controlled device listen for known phrases alone, or for everything. */
const setFastMode = (isOptimisticVoiceModel: boolean) => {
  const { outputDeviceId, virtualDeviceId, getLocalDevice, updateDevice } = useDeviceStore.getState()
  const device = getLocalDevice(outputDeviceId ?? virtualDeviceId)
  if (device) void updateDevice(device.id, { ...device, isOptimisticVoiceModel })
}

/** Changes the fast mode when somebody asks for it aloud; the result ends it. */
export const followFastMode = (): (() => void) => {
  const ends = [
    onRendererEvent('norvanta-start-optimistic-mode', () => setFastMode(true)),
    onRendererEvent('norvanta-stop-optimistic-mode', () => setFastMode(false)),
  ]
  return () => {
    for (const end of ends) end()
  }
}
