import { invokeFromRenderer } from '#renderer/messaging'
import { readCopy, readListCopy, writeCopy } from '#renderer/session'
import type { DeviceToken, UserDevice } from '#shared/devices'
import { DEVICES, VIRTUAL_DEVICE, VIRTUAL_DEVICE_ID, VIRTUAL_DEVICE_TOKEN } from '#shared/session'

export interface DeviceCopies {
  readonly devices: UserDevice[]
  readonly virtualDevice: UserDevice | null
  readonly token: DeviceToken | null
}

const isDevice = (copy: unknown): copy is UserDevice =>
  typeof copy === 'object' && copy !== null && 'id' in copy && 'device' in copy

const isToken = (copy: unknown): copy is DeviceToken =>
  typeof copy === 'object' && copy !== null && 'token' in copy && typeof copy.token === 'string'

export const readDeviceCopies = async (): Promise<DeviceCopies> => {
  const sealed = readCopy(VIRTUAL_DEVICE_TOKEN)
  const token = isToken(sealed)
    ? { ...sealed, token: await invokeFromRenderer('devices-open-token', sealed.token) }
    : null
  // After the wait, or what another window stored meanwhile would be lost on this one.
  const devices = readListCopy<UserDevice>(DEVICES).filter(isDevice)
  const stored = readCopy(VIRTUAL_DEVICE)
  const id = localStorage.getItem(VIRTUAL_DEVICE_ID)
  return {
    devices,
    virtualDevice: isDevice(stored) ? stored : (devices.find((device) => device.id === id) ?? null),
    token,
  }
}

/** The list, and this computer's device if it is in there. */
export const writeDevices = (devices: readonly UserDevice[], virtualDeviceId: string | null): void => {
  writeCopy(DEVICES, devices)
  const virtualDevice = devices.find(({ id }) => id === virtualDeviceId)
  if (!virtualDevice) return
  writeCopy(VIRTUAL_DEVICE, virtualDevice)
  localStorage.setItem(VIRTUAL_DEVICE_ID, virtualDevice.id)
}

/** Whoever has the token can steer this computer, so it is never stored in clear. */
export const writeDeviceToken = async (token: DeviceToken): Promise<void> =>
  writeCopy(VIRTUAL_DEVICE_TOKEN, {
    ...token,
    token: await invokeFromRenderer('devices-seal-token', token.token),
  })

export const removeDeviceCopies = (): void => {
  for (const key of [DEVICES, VIRTUAL_DEVICE, VIRTUAL_DEVICE_ID, VIRTUAL_DEVICE_TOKEN])
    localStorage.removeItem(key)
}
