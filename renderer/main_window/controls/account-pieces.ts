import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import { type AccountPiece, useCurrentUserStore } from '#renderer/session'
import { defaultLocalePreferences } from '#shared/localization'
import { useGlobalCustomControlsStore } from './custom-controls/index.ts'
import { useDeviceStore } from './devices/index.ts'
import { useProfilesStore } from './profiles/index.ts'

const locales = () => useCurrentUserStore.getState().userLocalePreferences ?? defaultLocalePreferences

const devices: AccountPiece = {
  name: 'devices',
  async fromCloud() {
    const [name, hardwareId] = await Promise.all([
      invokeFromRenderer('computer-get-name'),
      invokeFromRenderer('computer-get-hardware-id'),
    ])
    return useDeviceStore.getState().initializeFromRemote(name, hardwareId, pageValues().processOS)
  },
  fromStorage: () => useDeviceStore.getState().initializeFromStorage(),
}

const profiles: AccountPiece = {
  name: 'profiles',
  fromCloud: () => useProfilesStore.getState().getProfiles(),
  fromStorage: () => useProfilesStore.getState().initializeFromStorage(),
}

/** Needs this computer's device and the user's languages. */
const controls: AccountPiece = {
  name: 'controls',
  fromCloud: () =>
    useGlobalCustomControlsStore
      .getState()
      .initializeFromRemote(locales(), useDeviceStore.getState().virtualDeviceId),
  fromStorage: () => useGlobalCustomControlsStore.getState().initializeFromStorage(locales()),
}

export const controlsData = { devices, profiles, controls } as const
