import type { CrumbName } from '#renderer/design-system/navigation'
import { useCurrentDeviceStore } from './current-device-store.ts'

/** Names the device of a page on the way to it. */
export const deviceCrumb: CrumbName = {
  placeholder: 'common:device.title',
  subscribe: useCurrentDeviceStore.subscribe,
  read({ deviceId }) {
    const { device } = useCurrentDeviceStore.getState()
    // Until the page's own device is there, the store may hold another one.
    if (device?.id !== deviceId) return deviceId
    return device?.nameOverride || device?.device.name || deviceId
  },
}
