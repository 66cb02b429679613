import { useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls/devices'
import { useGlobalCustomControlsStore } from './custom-controls-store.ts'

/** Controls come and go with the account's devices. */
export const useSyncDeviceCustomControls = (): void => {
  const devices = useDeviceStore((state) => state.devices)
  useEffect(() => void useGlobalCustomControlsStore.getState().followDevices(devices), [devices])
}
