import {
  accountEndpoints,
  controlEndpoints,
  deviceEndpoints,
  organizationEndpoints,
  profileEndpoints,
  type UserAccount,
} from '#shared/cloud'
import { TavicorDesktopVirtualDeviceTypeId, type UserDevice, type UserDeviceProfile } from '#shared/devices'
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

/** An account with this computer, a phone and one profile. */
export const serveSampleAccount = (cloud: FakeCloud): FakeCloud => {
  const computer = sampleDevice('computer')
  let devices = [computer, sampleDevice('phone')]
  return cloud
    .answer(deviceEndpoints.registerDesktop, { device: computer, token: { token: 'device token' } })
    .answer(deviceEndpoints.getDevices, () => devices)
    .answer(deviceEndpoints.updateDevice, ({ content }) => {
      devices = devices.map((device) => (device.id === content.id ? content : device))
      return content
    })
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
