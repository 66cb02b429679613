import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import type { UserDevice } from '#shared/devices'

/** Runs start on this computer only. */
export const findOwnComputer = (): UserDevice | undefined => {
  const { virtualDeviceId, getLocalDevice } = useDeviceStore.getState()
  return getLocalDevice(virtualDeviceId)
}

export const isOtherDeviceControlled = (): boolean => {
  const { id } = useCurrentDeviceStore.getState()
  return id !== undefined && id !== useDeviceStore.getState().virtualDeviceId
}
