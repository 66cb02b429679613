import { useDeviceStore } from '#renderer/controls/devices'

/** Whether commands go to this device now. Until one was chosen they go to this computer. */
export const useIsControlled = (deviceId: string): boolean =>
  useDeviceStore(({ outputDeviceId, virtualDeviceId }) => deviceId === (outputDeviceId ?? virtualDeviceId))
