import { useCurrentUserStore } from '#renderer/session'
import type { LocalePreferences } from '#shared/localization'

/**
 * The languages that a visitor chose. The window loads anew after each way to the cloud's pages; session
 * storage lasts through that, and ends with the next sign-out.
 */
const KEY = 'visitorLanguages'

export const chosenLanguages = (): LocalePreferences | null =>
  JSON.parse(sessionStorage.getItem(KEY) ?? 'null')

/** Remembers what is chosen from now on; the result ends it. */
export const rememberLanguages = (): (() => void) =>
  useCurrentUserStore.subscribe(({ userLocalePreferences }, before) => {
    if (userLocalePreferences && userLocalePreferences !== before.userLocalePreferences)
      sessionStorage.setItem(KEY, JSON.stringify(userLocalePreferences))
  })
