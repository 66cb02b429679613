import type { UserDevice } from '#shared/devices'
import type { IconName } from '#shared/theme'

/** What can be done about a missing link: connect again, or go on with this computer. */
export type Remedy = 'reconnect' | 'swap'

export interface LinkState {
  icon: IconName
  titleKey: string
  subtitleKey: string
  remedy?: Remedy
}

interface Link {
  isHubConnected: boolean
  isRemoteControlDisabled: boolean
  /** It is about the device of the route, not about the hub alone. */
  isAboutDevice: boolean
  device: Pick<UserDevice, 'isConnected'> | undefined
  /** The route names a device, whether the account has it or not. */
  isDeviceNamed: boolean
}

/** The first that applies: the device itself, then the hub. */
export const linkStateOf = (link: Link): LinkState => {
  const { isHubConnected, isRemoteControlDisabled, isAboutDevice, device, isDeviceNamed } = link
  const unreachable: LinkState = {
    icon: 'connectionOffline',
    titleKey: 'common:signalR.disconnectedDevice',
    subtitleKey: 'common:signalR.disconnectedDeviceDescription',
    remedy: 'reconnect',
  }
  const remedy = isHubConnected ? 'swap' : 'reconnect'

  if (isAboutDevice && device && !device.isConnected) return { ...unreachable, remedy }
  if (isAboutDevice && !device)
    return {
      icon: 'linkBreak',
      titleKey: 'common:signalR.unlinkedDevice',
      subtitleKey: 'common:signalR.unlinkedDeviceDescription',
      remedy,
    }
  if (isHubConnected)
    return {
      icon: 'connectionStatusOn',
      titleKey: 'common:signalR.connected',
      subtitleKey: 'common:signalR.connectedDescription',
    }
  if (isRemoteControlDisabled)
    return {
      icon: 'connectionOffline',
      titleKey: 'common:organization.restrictions.isRemoteControlDisabled.title',
      subtitleKey: 'common:organization.restrictions.isRemoteControlDisabled.description',
      remedy: isAboutDevice ? 'swap' : undefined,
    }
  if (isDeviceNamed) return unreachable
  return {
    icon: 'connectionOffline',
    titleKey: 'common:signalR.disconnected',
    subtitleKey: 'common:signalR.description',
    remedy: 'reconnect',
  }
}
