import { isEqual } from 'es-toolkit'
import type { LocalePreferences } from '#shared/localization'
import type { LocalAppSettings } from '#shared/settings'
import {
  AutomateHttpError,
  type AutomateHttpSettingsStore,
  json,
  type RouteHandler,
  readJsonBody,
} from '../server/index.ts'
import { readSettingsChanges } from './settings-changes.ts'
import { viewSettings } from './settings-view.ts'

export interface SettingsParts {
  readonly current: () => LocalAppSettings
  /** Stores them and has everybody follow, as after a save in the settings dialog. */
  readonly apply: (settings: LocalAppSettings) => Promise<unknown>
  readonly locales: () => LocalePreferences
}

/** Lets other programs read and change what matters to their runs. */
export const createSettingsRoutes = (
  { current, apply, locales }: SettingsParts,
  store: Pick<AutomateHttpSettingsStore, 'getPreferences' | 'updatePreferences'>,
): RouteHandler => {
  const change = async (body: unknown): Promise<LocalAppSettings> => {
    const { settings, templates, preferences } = await readSettingsChanges(body, current)
    // The person may have saved others while the disk was looked at.
    const before = current()
    const documentTemplates = { ...before.documentTemplates, ...templates }
    const changed = { ...before, ...settings, documentTemplates }
    if (!isEqual(before, changed)) await apply(changed)
    if (Object.keys(preferences).length > 0) await store.updatePreferences(preferences)
    return changed
  }
  return async ({ request, response, url }) => {
    if (url.pathname !== '/v1/settings') return false
    if (request.method !== 'GET' && request.method !== 'PATCH')
      throw new AutomateHttpError(405, 'Use GET or PATCH on /v1/settings')
    const settings = request.method === 'PATCH' ? await change(await readJsonBody(request)) : current()
    json(response, 200, viewSettings(settings, await store.getPreferences(), locales()))
    return true
  }
}
