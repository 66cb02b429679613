import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import type { SignOutStep } from '../sign-out-steps.ts'
import { useCurrentUserStore } from './current-user-store.ts'

export const userSignOut: SignOutStep = {
  name: 'the user',
  forget: () => useCurrentUserStore.getState().clearCurrentUser(),
}

/** Keeps the user's state in step with what the hub and the panel tell of it; the result ends it. */
export const followUserChanges = (): (() => void) => {
  const { setSignalRConnected, setEmailVerified, setUserLocales } = useCurrentUserStore.getState()
  const end = together(
    onRendererEvent('hub-connection-changed', setSignalRConnected),
    onRendererEvent('hub-email-verified', setEmailVerified),
    onRendererEvent('hub-locales-updated', (preferences) => void setUserLocales(preferences)),
    onRendererEvent('panel-spoken-language', (defaultVoiceLocale) => {
      const { userLocalePreferences: known, saveUserLocales } = useCurrentUserStore.getState()
      if (known) void saveUserLocales({ ...known, defaultVoiceLocale })
    }),
  )
  // The connection may be older than this page.
  invokeFromRenderer('hub-is-connected').then(setSignalRConnected, () => undefined)
  return end
}
