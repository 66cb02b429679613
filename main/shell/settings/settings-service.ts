import type { NativeTheme } from 'electron'
import type { JsonStore } from '#main/shell/stores'
import type { Theme } from '#shared/ipc'
import { APP_SETTINGS, defaultLocalAppSettings, isUsableScale, type LocalAppSettings } from '#shared/settings'
import { color } from '#shared/theme'

/**
 * The stored fields that can be what their names say. Nobody who reads a position or a size expects
 * anything else there, and a damaged one must not keep a window from coming.
 */
const usable = (stored: Partial<LocalAppSettings> = {}): Partial<LocalAppSettings> => {
  const defaults: Readonly<Record<string, unknown>> = { ...defaultLocalAppSettings }
  const fits = ([name, value]: [string, unknown]) => {
    if (name === 'uiScaleSize' || name === 'panelButtonScaleSize') return isUsableScale(value)
    const byDefault = defaults[name] ?? null
    return byDefault === null || (value !== null && typeof value === typeof byDefault)
  }
  return Object.fromEntries(Object.entries(stored).filter(fits))
}

/** Reads and writes the settings of this machine. Nothing is cached: whoever asks gets what is stored. */
export class SettingsService {
  readonly #store: JsonStore
  readonly #system: Pick<NativeTheme, 'shouldUseDarkColors'>

  constructor(store: JsonStore, system: Pick<NativeTheme, 'shouldUseDarkColors'>) {
    this.#store = store
    this.#system = system
  }

  getLocalSettings(): LocalAppSettings {
    try {
      return { ...defaultLocalAppSettings, ...usable(this.#store.readSync(APP_SETTINGS)) }
    } catch {
      return { ...defaultLocalAppSettings }
    }
  }

  /** Stores the whole record: what it lacks goes back to its default. */
  updateAppSettings(settings: Partial<LocalAppSettings>): Promise<void> {
    return this.#store.write(APP_SETTINGS, () => ({ ...defaultLocalAppSettings, ...settings }))
  }

  getTheme(): Theme {
    const { uiThemeType } = this.getLocalSettings()
    if (uiThemeType === 'light') return 'light'
    return uiThemeType === 'dark' || this.#system.shouldUseDarkColors ? 'dark' : 'light'
  }

  /** The colour with which a window opens, before its page has painted. */
  getThemeBackground(): string {
    return this.getTheme() === 'light' ? color.bg_light : color.primary_intense
  }
}
