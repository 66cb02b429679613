import { createLogger } from '#main/node'
import type { JsonStore } from '#main/shell/stores'
import {
  type DisplayLocale,
  defaultLocalePreferences,
  getClosestDisplayLocale,
  getSupportedLocale,
  i18n,
  type LocalePreferences,
} from '#shared/localization'

const STORAGE_KEY = 'localePreferences'
const logger = createLogger('[LocaleService]:')

/** Keeps the user's languages, and the main process's own texts in the display language. */
export class LocaleService {
  readonly #store: JsonStore

  constructor(store: JsonStore) {
    this.#store = store
  }

  /** The stored languages; one that is missing or unknown counts as the default. */
  getLocalePreferences(): LocalePreferences {
    try {
      const { defaultLocale, defaultVoiceLocale } = this.#store.readSync(STORAGE_KEY) ?? {}
      return {
        defaultLocale: getClosestDisplayLocale(defaultLocale) ?? defaultLocalePreferences.defaultLocale,
        defaultVoiceLocale:
          getSupportedLocale(defaultVoiceLocale, 'voice') ?? defaultLocalePreferences.defaultVoiceLocale,
      }
    } catch {
      return { ...defaultLocalePreferences }
    }
  }

  updateLocalePreferences(preferences: LocalePreferences): Promise<void> {
    return this.#store.write(STORAGE_KEY, () => preferences)
  }

  async changeDisplayLanguage(locale: DisplayLocale): Promise<void> {
    if (locale === i18n.language) return
    await i18n.changeLanguage(locale, (error) => {
      if (error)
        logger.error(`"${locale}" is not supported: its texts failed to load. The default is used`, error)
    })
  }

  /** Titles and menus are built before a window reports its languages, so they start in the stored one. */
  applyStoredLanguage(): Promise<void> {
    return this.changeDisplayLanguage(this.getLocalePreferences().defaultLocale)
  }

  async updateLocales(preferences?: LocalePreferences): Promise<void> {
    if (!preferences) return
    const stored = this.updateLocalePreferences(preferences).catch((error) =>
      logger.error('Error saving locale preferences.', error),
    )
    await Promise.all([stored, this.changeDisplayLanguage(preferences.defaultLocale)])
  }
}
