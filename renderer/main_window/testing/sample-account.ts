import {
  accountEndpoints,
  controlEndpoints,
  deviceEndpoints,
  organizationEndpoints,
  profileEndpoints,
  type UserAccount,
  type UserPreferences,
} from '#shared/cloud'
import { TavicorDesktopVirtualDeviceTypeId, type UserDevice, type UserDeviceProfile } from '#shared/devices'
import { withChanges } from '#shared/lib'
import type { FakeCloud } from './fake-cloud.ts'

export const sampleProfile = (name: string, more: Partial<UserDeviceProfile> = {}): UserDeviceProfile => ({
  id: name.toLowerCase(),
  name,
  configuration: { macros: [] },
  ...more,
})

export const sampleDevice = (id: string, more: Partial<UserDevice> = {}): UserDevice => ({
  id,
  modifiedDate: '2030-01-01T00:00:00Z',
  isConnected: false,
  isVerified: true,
  device: { id, name: `The ${id}`, deviceType: { id: TavicorDesktopVirtualDeviceTypeId } },
  currentProfile: sampleProfile('Writing'),
  ...more,
})

export const sampleUser: UserAccount = {
  id: 'robin',
  username: 'robin',
  email: 'robin@example.com',
  firstName: 'Robin',
  isEmailVerified: true,
  isEmailOptIn: false,
  hasNoOrgMemberships: true,
  userPreferences: { featureFlags: [], isWarningConflictIndicatorsOptOut: false },
  localePreferences: { defaultLocale: 'en', defaultVoiceLocale: 'en-us' },
}

/** Devices that remember what is changed of them. */
export const serveDevices = (cloud: FakeCloud, ...devices: UserDevice[]): FakeCloud =>
  cloud
    .answer(deviceEndpoints.getDevices, () => [...devices])
    .answer(deviceEndpoints.updateDevice, ({ content, params }) => {
      const at = devices.findIndex(({ id }) => id === params.deviceId)
      const changed = withChanges(devices[at] ?? sampleDevice(params.deviceId ?? ''), content)
      if (at >= 0) devices[at] = changed
      return changed
    })

/** An account that remembers which preferences it was given. */
export const servePreferences = (
  cloud: FakeCloud,
  userPreferences: UserPreferences = sampleUser.userPreferences,
): FakeCloud => {
  let user = { ...sampleUser, userPreferences }
  return cloud
    .answer(accountEndpoints.getCurrentUser, () => user)
    .answer(accountEndpoints.updateUserPreferences, ({ content }) => {
      user = { ...user, userPreferences: content }
      return user
    })
}

/** An account with this computer, a phone and one profile. */
export const serveSampleAccount = (cloud: FakeCloud): FakeCloud => {
  const computer = sampleDevice('computer')
  return serveDevices(cloud, computer, sampleDevice('phone'))
    .answer(deviceEndpoints.registerDesktop, { device: computer, token: { token: 'device token' } })
    .answer(deviceEndpoints.disableDevice, {})
    .answer(profileEndpoints.getDeviceProfiles, [sampleProfile('Writing')])
    .answer(profileEndpoints.getPublicProfiles, [])
    .answer(accountEndpoints.getCurrentUser, sampleUser)
    .answer(organizationEndpoints.getMemberships, [])
    .answer(accountEndpoints.getPendingTerms, { terms: null })
    .answer(accountEndpoints.getVoiceModelReference, { fileUrl: 'http://cloud.test/voice.tar.gz' })
    .answer(controlEndpoints.getUserAppInterfaceControls, { controls: [] })
    .answer(controlEndpoints.getDeviceCustomControls, { controls: [] })
    .answer(controlEndpoints.getDeviceTypeCustomControls, { controls: [] })
    .answer(controlEndpoints.updateCustomUserDeviceControls, {})
}
