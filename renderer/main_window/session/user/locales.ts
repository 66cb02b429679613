import { pageValues } from '#renderer/messaging'
import {
  DefaultDisplayLocale,
  DefaultVoiceLocale,
  getClosestDisplayLocale,
  getSupportedLocale,
  i18n,
  type LocalePreferences,
} from '#shared/localization'
import { DISPLAY_LOCALE, VOICE_MODEL_URL } from '#shared/session'
import { cloud } from '../cloud.ts'

/** The nearest languages that Norvanta speaks and understands. */
export const supportedLocales = (preferences: LocalePreferences): LocalePreferences => ({
  defaultLocale: getClosestDisplayLocale(preferences.defaultLocale) ?? DefaultDisplayLocale,
  defaultVoiceLocale: getSupportedLocale(preferences.defaultVoiceLocale, 'voice') ?? DefaultVoiceLocale,
})

export const showTextsIn = async ({ defaultLocale }: LocalePreferences): Promise<void> => {
  if (i18n.language === defaultLocale) return
  try {
    await i18n.changeLanguage(defaultLocale)
    localStorage.setItem(DISPLAY_LOCALE, defaultLocale)
  } catch {
    console.error(`Unsupported language ${defaultLocale}. Defaulting to ${DefaultDisplayLocale}`)
  }
}

/** For windows that hear nothing of the account: shows them in the language that people choose in the main window. */
export const followDisplayLanguage = (): (() => void) => {
  const read = ({ key, newValue }: StorageEvent) => {
    if (key === DISPLAY_LOCALE && newValue) void i18n.changeLanguage(newValue)
  }
  window.addEventListener('storage', read)
  return () => window.removeEventListener('storage', read)
}

/** The model address that was used last, or that of the model that everybody can use. */
export const knownVoiceModelUrl = (): string =>
  localStorage.getItem(VOICE_MODEL_URL) ?? pageValues().config.voiceModelUrl

/** Where the recogniser's model for this voice language is. Without one of its own the default model listens. */
export const findVoiceModelUrl = async ({ defaultVoiceLocale }: LocalePreferences): Promise<string> => {
  const { resultType, data } = await cloud().account.getVoiceModelReferenceForLocale(
    defaultVoiceLocale,
    'tar.gz',
  )
  if (resultType === 'NotFound') return pageValues().config.voiceModelUrl
  return resultType === 'Ok' && data ? data.fileUrl : knownVoiceModelUrl()
}
