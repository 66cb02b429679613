import { useDeviceStore } from '#renderer/controls'
import { invokeFromRenderer } from '#renderer/messaging'
import type { DeviceHardware } from '#shared/devices'

const detectHardware = async (): Promise<DeviceHardware> => {
  const [{ manufactureYear, ...system }, vramMb, capabilities] = await Promise.all([
    invokeFromRenderer('computer-get-system-info'),
    invokeFromRenderer('computer-get-graphics-memory'),
    invokeFromRenderer('models-capabilities'),
  ])
  const { ramMb, cpuVendor, cpuName, gpuAvailable, gpuType, npuAvailable, npuType } = capabilities
  return {
    ...system,
    manufactureYear: manufactureYear?.toString(),
    vramMb,
    ramMb,
    cpuType: cpuVendor,
    cpuName,
    ...(gpuAvailable && { gpuType }),
    ...(npuAvailable && { npuType }),
  }
}

/** Writes into the account what kind of computer this is, when that has changed. Nobody waits for it. */
export const reportHardware = async (): Promise<void> => {
  const { virtualDeviceId } = useDeviceStore.getState()
  if (!virtualDeviceId) return
  const hardware = await detectHardware()
  const { getLocalDevice, updateDevice } = useDeviceStore.getState()
  const device = getLocalDevice(virtualDeviceId)
  if (!device) return
  const isNew = Object.entries(hardware).some(
    ([field, value]) => value && device[field as keyof DeviceHardware] !== value,
  )
  if (isNew) await updateDevice(device.id, { ...device, ...hardware })
}
