import { mapValues } from 'es-toolkit'
import { useDeviceStore } from '#renderer/controls'
import { invokeFromRenderer } from '#renderer/messaging'
import type { AccountPiece } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import type { DeviceChanges, DeviceHardware } from '#shared/devices'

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

/** Writes into the account what kind of computer this is, if that has changed. */
const reportHardware = async (): Promise<ApiResult> => {
  const { virtualDeviceId } = useDeviceStore.getState()
  // While the cloud doesn't answer, nobody knows which of the account's devices this is.
  if (!virtualDeviceId) return ApiResult.NoResponse()
  const hardware = await detectHardware()
  const { getLocalDevice, updateDevice } = useDeviceStore.getState()
  const device = getLocalDevice(virtualDeviceId)
  if (!device) return ApiResult.NoResponse()
  const isNew = Object.entries(hardware).some(
    ([field, value]) => value && device[field as keyof DeviceHardware] !== value,
  )
  if (!isNew) return ApiResult.Ok()
  // What is gone is cleared.
  const found = mapValues(hardware, (value) => value ?? null) as DeviceChanges
  return updateDevice(device.id, found)
}

/** Comes after the devices, and is tried until the cloud has it. Hardware hardly changes while a window is open. */
export const hardwareReport = (): AccountPiece => {
  let isDone = false
  return {
    name: 'what this computer can do',
    isBackground: true,
    async fromCloud() {
      if (isDone) return ApiResult.Ok()
      const result = await reportHardware()
      isDone = result.resultType === 'Ok'
      return result
    },
  }
}
