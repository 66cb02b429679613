import { useDeviceStore, useGlobalCustomControlsStore, useProfilesStore } from '#renderer/controls'
import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { defaultLocalePreferences } from '#shared/localization'
import type { Piece } from './account-load.ts'

const locales = () => useCurrentUserStore.getState().userLocalePreferences ?? defaultLocalePreferences

/** The account, in the order in which its parts need each other. */
export const piecesOf = (hardwareId: string): Piece[] => [
  {
    name: 'devices',
    async fromCloud() {
      const name = await invokeFromRenderer('computer-get-name')
      return useDeviceStore.getState().initializeFromRemote(name, hardwareId, pageValues().processOS)
    },
    fromStorage: () => useDeviceStore.getState().initializeFromStorage(),
  },
  {
    name: 'profiles',
    fromCloud: () => useProfilesStore.getState().getProfiles(),
    fromStorage: () => useProfilesStore.getState().initializeFromStorage(),
  },
  {
    name: 'the user',
    fromCloud: () => useCurrentUserStore.getState().loadCurrentUser(),
    // Asking for the voice model would mean to wait for the cloud once more.
    fromStorage: () => useCurrentUserStore.getState().initializeFromStorage(false),
  },
  {
    name: 'controls',
    fromCloud: () =>
      useGlobalCustomControlsStore
        .getState()
        .initializeFromRemote(locales(), useDeviceStore.getState().virtualDeviceId),
    fromStorage: () => useGlobalCustomControlsStore.getState().initializeFromStorage(locales()),
  },
  { name: 'terms', fromCloud: () => useCurrentUserStore.getState().checkAndUpdatePendingTos() },
]
