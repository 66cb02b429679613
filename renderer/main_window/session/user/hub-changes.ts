import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import type { SignOutStep } from '../sign-out-steps.ts'
import { useCurrentUserStore } from './current-user-store.ts'

export const userSignOut: SignOutStep = {
  name: 'the user',
  forget: () => useCurrentUserStore.getState().clearCurrentUser(),
}

/** Keeps the user's state in step with what the main process hears from the hub; the result ends it. */
export const followUserChanges = (): (() => void) => {
  const { setSignalRConnected, setEmailVerified, setUserLocales } = useCurrentUserStore.getState()
  const end = together(
    onRendererEvent('hub-connection-changed', setSignalRConnected),
    onRendererEvent('hub-email-verified', setEmailVerified),
    onRendererEvent('hub-locales-updated', (preferences) => void setUserLocales(preferences)),
  )
  // The connection may be older than this page.
  invokeFromRenderer('hub-is-connected').then(setSignalRConnected, () => undefined)
  return end
}
