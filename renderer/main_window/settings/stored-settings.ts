import { sendFromRenderer } from '#renderer/messaging'
import { readCopy, writeCopy } from '#renderer/session'
import { APP_SETTINGS, defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'

/** The stored settings over the default ones. What comes back is the caller's own to change. */
export const readLocalAppSettings = (): LocalAppSettings => {
  const stored = readCopy(APP_SETTINGS)
  return structuredClone({
    ...defaultLocalAppSettings,
    ...(typeof stored === 'object' && !Array.isArray(stored) && stored),
  })
}

export const keepLocalAppSettings = (settings: LocalAppSettings): void => writeCopy(APP_SETTINGS, settings)

/** Stores some settings beside the others and has the main process apply them; gives all of them. */
export const saveLocalAppSettings = (changes: Partial<LocalAppSettings>): LocalAppSettings => {
  const settings = { ...readLocalAppSettings(), ...changes }
  keepLocalAppSettings(settings)
  sendFromRenderer('settings-updated', settings)
  return settings
}

/** Returns the settings that differ in `after`. One that is missing there is returned as undefined, for its default. */
export const changedLocalAppSettings = (
  before: Partial<LocalAppSettings>,
  after: Partial<LocalAppSettings>,
): Partial<LocalAppSettings> => {
  const names = Object.keys({ ...before, ...after }) as (keyof LocalAppSettings)[]
  const changed = names.filter((name) => JSON.stringify(before[name]) !== JSON.stringify(after[name]))
  return Object.fromEntries(changed.map((name) => [name, after[name]]))
}
