import { controlsData } from '#renderer/controls'
import { modelsData } from '#renderer/models'
import {
  type AccountPiece,
  organizationsData,
  useCurrentUserStore,
  useNotificationStore,
} from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import { hardwareReport } from './hardware-report.ts'

const user: AccountPiece = {
  name: 'the user',
  fromCloud: () => useCurrentUserStore.getState().loadCurrentUser(),
  // Asking for the voice model would mean to wait for the cloud once more.
  fromStorage: () => useCurrentUserStore.getState().initializeFromStorage(false),
}

const terms: AccountPiece = {
  name: 'terms',
  fromCloud: () => useCurrentUserStore.getState().checkAndUpdatePendingTos(),
}

const notifications: AccountPiece = {
  name: 'notifications',
  isBackground: true,
  async fromCloud() {
    const { errors, initializeFromRemote } = useNotificationStore.getState()
    await initializeFromRemote()
    // The store tells of a failure, not of the answer.
    return useNotificationStore.getState().errors === errors ? ApiResult.Ok() : ApiResult.Unexpected()
  },
}

/**
 * The account, in rounds: what is in one needs only what came before. A new computer gets its first profile as it
 * comes into the account.
 */
export const accountPieces = (): readonly (readonly AccountPiece[])[] => [
  [controlsData.devices, user, organizationsData, terms],
  [controlsData.profiles, controlsData.controls],
  [hardwareReport(), notifications, modelsData],
]
