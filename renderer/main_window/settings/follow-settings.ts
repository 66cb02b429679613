import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { readCopy } from '#renderer/session'
import { publish } from '#shared/events'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import { APP_SETTINGS, type LocalAppSettings } from '#shared/settings'
import { useLocalSettingsStore } from './local-settings-store.ts'

const take = (settings: LocalAppSettings) => useLocalSettingsStore.getState().syncExternalDraft(settings)

/**
 * The settings belong to the main process. A window that began with the defaults instead would send them
 * back with the next change, over the person's own.
 */
export const seedSettings = async (): Promise<void> => take(await invokeFromRenderer('settings-get'))

/** For windows that may have none yet, such as one where nobody is signed in. */
export const seedMissingSettings = async (): Promise<void> => {
  if (readCopy(APP_SETTINGS) === null) await seedSettings()
}

/** Only taken up, not sent: they come from the main process. The result ends it. */
export const followSettings = (): (() => void) => {
  return together(
    onRendererEvent('settings-changed', take),
    onRendererEvent('settings-not-stored', () =>
      publish('alertError', { message: i18n.t('common:appSettings.notStored') }),
    ),
  )
}
