import type { DeviceControlOverrides, Organization, OrganizationMembership, UserAccount } from '#shared/cloud'
import type {
  AppInterfaceControlOverride,
  CommandThrottleRules,
  DeviceToken,
  UserDevice,
  UserDeviceProfile,
} from '#shared/devices'
import type { LocalePreferences } from '#shared/localization'

/** The account's devices as the main window holds them now. */
export interface DevicesUpdate {
  readonly devices: readonly UserDevice[]
  /** The profile that the controlled device runs at the moment. */
  readonly outputDeviceProfile: UserDeviceProfile | null
  /** The window that sends it: an update that comes back to it is its own. */
  readonly initiator: string
}

export interface ThrottleRulesUpdate {
  readonly deviceTypeId: string
  readonly throttleRules: CommandThrottleRules
}

interface AccountRequests {
  /** Encrypts a device's token with the system's own encryption, for local storage. */
  'devices-seal-token': (token: string) => string
  /** Opens what `devices-seal-token` made; a token stored in clear comes back as it is. */
  'devices-open-token': (sealed: string) => string
  'hub-is-connected': () => boolean
}

/** A part of a list that counts once all of it has come. */
export interface ListPiece {
  /** How many entries came before. */
  readonly offset: number
  readonly isLast: boolean
}

/**
 * What the main window loaded, so that the main process can work while no window is involved. After a
 * sign-out these wait until it has ended.
 */
interface AccountMessagesToMain {
  'account-user-updated': (user: UserAccount) => void
  'account-locales-updated': (preferences: LocalePreferences) => void
  'devices-updated': (update: DevicesUpdate) => void
  /** The device that this computer is; its token follows in a message of its own. */
  'devices-virtual-device': (device: UserDevice) => void
  'devices-virtual-device-token': (token: DeviceToken) => void
  /** Thousands of them come in pieces, so that the window goes on meanwhile. */
  'profiles-updated': (profiles: readonly UserDeviceProfile[], piece?: ListPiece) => void

  'memberships-updated': (memberships: readonly OrganizationMembership[]) => void

  /** Connects this computer to the real-time hub with its device's token. */
  'hub-connect': (token: DeviceToken) => void
  'hub-disconnect': () => void
  /** Connects again with the token that was given last. */
  'hub-reconnect': () => void
}

/** What happened to the account on another device, as the hub tells it, and the state of the hub itself. */
interface AccountMessagesToWindows {
  'hub-connection-changed': (isConnected: boolean) => void

  'hub-device-added': (device: UserDevice) => void
  'hub-device-deleted': (deviceId: string) => void
  'hub-profile-created': (profile: UserDeviceProfile) => void
  'hub-profile-updated': (profile: UserDeviceProfile) => void
  'hub-profile-deleted': (profileId: string) => void
  /** The user's own phrases for global controls. */
  'hub-global-controls-updated': (overrides: readonly AppInterfaceControlOverride[]) => void
  'hub-device-controls-updated': (controls: DeviceControlOverrides) => void
  'hub-locales-updated': (preferences: LocalePreferences) => void
}

interface AccountMessagesToMainWindow {
  'hub-device-updated': (device: UserDevice) => void
  'hub-throttle-rules-updated': (update: ThrottleRulesUpdate) => void
  'hub-email-verified': () => void
  /** The user's memberships that are new or have changed, and those that have ended. */
  'hub-memberships-updated': (memberships: readonly OrganizationMembership[]) => void
  'hub-memberships-deleted': (memberships: readonly OrganizationMembership[]) => void
  'hub-organization-updated': (organization: Organization) => void
}

export interface AccountChannels {
  requests: AccountRequests
  toMain: AccountMessagesToMain
  toWindows: AccountMessagesToWindows
  toMainWindow: AccountMessagesToMainWindow
}
