import { useDeviceStore, useGlobalCustomControlsStore, useProfilesStore } from '#renderer/controls'
import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import { useCurrentUserStore, useNotificationStore } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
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
  {
    name: 'notifications',
    isBackground: true,
    async fromCloud() {
      const { errors, initializeFromRemote } = useNotificationStore.getState()
      await initializeFromRemote()
      // The store tells of a failure, not of the answer.
      return useNotificationStore.getState().errors === errors ? ApiResult.Ok() : ApiResult.Unexpected()
    },
  },
]
