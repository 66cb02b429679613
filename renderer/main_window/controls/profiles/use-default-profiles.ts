import { useEffect } from 'react'
import { pageValues } from '#renderer/messaging'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { DefaultVoiceLocale } from '#shared/localization'
import { usePublicProfilesStore } from './public-profiles-store.ts'

/** Has the catalogue's profiles for the user's voice language at hand, once the account is there. */
export const useDefaultProfiles = (): void => {
  const isAccountLoaded = useAuthStore((state) => state.isLoadingDataComplete)
  const locale = useCurrentUserStore(
    (state) => state.userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale,
  )
  useEffect(() => {
    if (isAccountLoaded)
      void usePublicProfilesStore.getState().loadPublicProfiles(locale, pageValues().processOS)
  }, [isAccountLoaded, locale])
}
