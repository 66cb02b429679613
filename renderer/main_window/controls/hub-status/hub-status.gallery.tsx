import { ConnectionRestrictedBanner, RemoteLinkStatus } from '#renderer/controls/hub-status'

export const Disconnected = () => <RemoteLinkStatus />

export const DeviceRemoved = () => <RemoteLinkStatus deviceConnection />

export const OnlyOnThisComputer = () => (
  <ConnectionRestrictedBanner isRestricted>{null}</ConnectionRestrictedBanner>
)
