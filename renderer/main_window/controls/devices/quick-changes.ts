import { onRendererEvent } from '#renderer/messaging'
import type { PanelDeviceSettings } from '#shared/ipc'
import { together } from '#shared/lib'
import { useDeviceStore } from './device-store.ts'

/** Saves what people switch outside the settings: in the panel, or by asking for it. The result ends it. */
export const followQuickChanges = (): (() => void) => {
  const save = async (deviceId: string | null, change: PanelDeviceSettings['update']) => {
    const { getLocalDevice, updateDevice, updateLocalDevice, fallbackToDeviceSwitching } =
      useDeviceStore.getState()
    if (!deviceId || !getLocalDevice(deviceId)) return
    // Whoever chooses here has had enough of the profile that they asked for by name.
    if (change.isAutoProfileSwitchingEnabled !== undefined) fallbackToDeviceSwitching()
    const { resultType, errors } = await updateDevice(deviceId, change)
    if (resultType === 'Ok') return
    console.error('A setting of a device could not be saved', resultType, ...errors)
    // The panel shows its own change at once, and takes it back with this copy.
    const unchanged = getLocalDevice(deviceId)
    if (unchanged) updateLocalDevice(unchanged)
  }
  /** Whether the controlled device is listened to for known phrases alone, or for everything. */
  const setFastMode = (isOptimisticVoiceModel: boolean) => {
    const { outputDeviceId, virtualDeviceId } = useDeviceStore.getState()
    void save(outputDeviceId ?? virtualDeviceId, { isOptimisticVoiceModel })
  }
  return together(
    onRendererEvent('norvanta-start-optimistic-mode', () => setFastMode(true)),
    onRendererEvent('norvanta-stop-optimistic-mode', () => setFastMode(false)),
    onRendererEvent('panel-device-settings', ({ deviceId, update }) => void save(deviceId, update)),
  )
}
