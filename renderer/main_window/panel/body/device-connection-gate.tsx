import type { ReactNode } from 'react'
import { useDeviceStore } from '#renderer/controls'
import { RemoteLinkStatus } from '#renderer/controls/hub-status'
import { useCurrentUserStore } from '#renderer/session'
import { useIsDeviceConnected, useIsRemoteDevice } from '../device/index.ts'

/** Nobody should write to a device that doesn't hear: in the place of the content stands a way back to it. */
export const DeviceConnectionGate = ({ children }: { children: ReactNode }) => {
  const isRemote = useIsRemoteDevice()
  const isKnown = useDeviceStore((state) => state.isInitialized)
  const isHubConnected = useCurrentUserStore((state) => state.signalRConnected)
  const isDeviceConnected = useIsDeviceConnected()
  if (!isRemote || !isKnown || (isHubConnected && isDeviceConnected)) return children
  return <RemoteLinkStatus borderless deviceConnection />
}
