import { useDeviceStore } from '#renderer/controls'
import { DeviceControlButton } from '#renderer/controls/device-control'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SectionPart } from '../registry.ts'

/** Offers to control the chosen device. */
const DeviceControl = () => {
  const id = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const isThere = useDeviceStore(({ connectedDevices }) =>
    connectedDevices.some((device) => device.id === id),
  )
  return id && <DeviceControlButton variant="banner" deviceId={id} isConnected={isThere} />
}

export const deviceControl: SectionPart = {
  section: 'device',
  searchKeys: ['common:control', 'common:device.titlePlural'],
  Component: DeviceControl,
}
