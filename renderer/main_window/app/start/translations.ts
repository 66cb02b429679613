import { setI18n } from 'react-i18next'
import { getClosestDisplayLocale, i18n } from '#shared/localization'
import { DISPLAY_LOCALE } from '#shared/session'

/** Binds the texts to the views and takes up the language, so that the first screen is in it already. */
export const startTranslations = async (): Promise<void> => {
  setI18n(i18n)
  // Screen readers choose their voice by it.
  i18n.on('languageChanged', () => {
    document.documentElement.lang = i18n.resolvedLanguage ?? 'en'
  })
  // A damaged one would reach formats that know no such language, and leave the window empty for good.
  const stored = getClosestDisplayLocale(localStorage.getItem(DISPLAY_LOCALE))
  await i18n.changeLanguage(stored ?? navigator.language)
}
