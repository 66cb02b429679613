import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { writeCopy } from '#renderer/session'
import { APP_SETTINGS, type LocalAppSettings } from '#shared/settings'

const keep = (settings: LocalAppSettings) => writeCopy(APP_SETTINGS, settings)

/**
 * The settings belong to the main process. A window that began with the defaults instead would send them
 * back with the next change, over the person's own.
 */
export const seedSettings = async (): Promise<void> => keep(await invokeFromRenderer('settings-get'))

/** Only kept, not sent: they come from the main process. The result ends it. */
export const followSettings = (): (() => void) => onRendererEvent('settings-changed', keep)
