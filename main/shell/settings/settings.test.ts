import { mkdirSync, mkdtempSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { JsonStore } from '#main/shell/stores'
import { invokeFromPage } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { i18n } from '#shared/localization'
import { defaultLocalAppSettings, type LocalAppSettings, soundFeedbackCategories } from '#shared/settings'
import {
  LocaleService,
  registerSettingsRequests,
  resolveHoldToDictateSettings,
  resolveSoundFeedbackPreferences,
  SettingsService,
} from './index.ts'

let folder: string
const system = { shouldUseDarkColors: false }
const start = () => ({
  settings: new SettingsService(new JsonStore(folder), system),
  locales: new LocaleService(new JsonStore(folder)),
})

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-settings-'))
})
afterEach(async () => {
  removeFolder(folder)
  await i18n.changeLanguage('en')
})

describe('settings', () => {
  it('last over a restart; what a saved record lacks goes back to its default', async () => {
    const { settings } = start()
    const chosen = { panelPosition: 'left', soundFeedbackEvents: { errors: false } } as const
    await settings.updateAppSettings(chosen)
    expect(start().settings.getLocalSettings()).toEqual({ ...defaultLocalAppSettings, ...chosen })
    await settings.updateAppSettings({ uiThemeType: 'dark' })
    expect(start().settings.getLocalSettings()).toEqual({ ...defaultLocalAppSettings, uiThemeType: 'dark' })
  })

  it('are overlaid on the defaults one level deep', async () => {
    const globalShortcuts = { toggleMicrophone: 'Alt+Y' }
    writeFileSync(join(folder, 'appSettings.json'), JSON.stringify({ globalShortcuts }))
    const read = start().settings.getLocalSettings()
    expect(read).toEqual({ ...defaultLocalAppSettings, globalShortcuts })
  })

  it('of the wrong kind count as their defaults, and the others hold', () => {
    const scales = { uiScaleSize: '16', panelButtonScaleSize: 1_000_000 }
    const stored = { commandOverlayPosition: null, globalShortcuts: 'Alt+Y', ...scales, later: 1 }
    const kept = { panelPosition: 'left', aiWorkspaceFolder: '/home/ada' }
    writeFileSync(join(folder, 'appSettings.json'), JSON.stringify({ ...stored, ...kept }))
    expect(start().settings.getLocalSettings()).toEqual({ ...defaultLocalAppSettings, ...kept, later: 1 })
  })

  it('can each be damaged without harm to whoever reads them', () => {
    const damage = (value: unknown): unknown => {
      if (Array.isArray(value)) return [5]
      if (typeof value === 'object' && value !== null)
        return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, damage(field)]))
      return typeof value === 'string' || value === null ? 5 : 'yes'
    }
    const damaged = { ...(damage(defaultLocalAppSettings) as object), soundFeedbackEvents: 7 }
    writeFileSync(join(folder, 'appSettings.json'), JSON.stringify(damaged))
    expect(start().settings.getLocalSettings()).toEqual(defaultLocalAppSettings)
  })

  it.each(['', '{"panelPosition":"le', '[]', 'null', '"text"'])(
    'that are damaged (%j) count as the defaults and stay as they are',
    (content) => {
      const path = join(folder, 'appSettings.json')
      writeFileSync(path, content)
      expect(start().settings.getLocalSettings()).toEqual(defaultLocalAppSettings)
      expect(readFileSync(path, 'utf8')).toBe(content)
    },
  )

  it('stay as they are while their file can’t be opened', async () => {
    const { settings } = start()
    await settings.updateAppSettings({ restrictAiToFolder: true })
    expect(settings.getLocalSettings().restrictAiToFolder).toBe(true)
    const path = join(folder, 'appSettings.json')
    renameSync(path, `${path}.opened`)
    mkdirSync(path)
    expect(settings.getLocalSettings().restrictAiToFolder).toBe(true)
  })

  it('report a failed save', async () => {
    removeFolder(folder)
    writeFileSync(folder, 'a file where the folder should be')
    await expect(start().settings.updateAppSettings({})).rejects.toThrow()
  })

  it('reach the windows', async () => {
    const { settings } = start()
    registerSettingsRequests(settings, async () => {})
    await settings.updateAppSettings({ restrictAiToFolder: true })
    expect(await invokeFromPage('settings-get', [])).toMatchObject({ restrictAiToFolder: true })
  })

  it.each([
    ['light', true, 'light', '#FAFAFA'],
    ['dark', false, 'dark', '#051321'],
    ['system', true, 'dark', '#051321'],
    ['system', false, 'light', '#FAFAFA'],
    ['sepia', true, 'dark', '#051321'],
  ])('with theme "%s" and a dark system: %s give %s', async (uiThemeType, isDark, theme, background) => {
    const { settings } = start()
    await settings.updateAppSettings({ uiThemeType } as Partial<LocalAppSettings>)
    system.shouldUseDarkColors = isDark
    expect([settings.getTheme(), settings.getThemeBackground()]).toEqual([theme, background])
  })
})

describe('languages', () => {
  it('last over a restart, and the texts follow them', async () => {
    const { locales } = start()
    await locales.updateLocales({ defaultLocale: 'fr', defaultVoiceLocale: 'de' })
    expect(i18n.t('common:reload')).toBe('Recharger')
    await locales.updateLocales()

    await i18n.changeLanguage('en')
    const restarted = start().locales
    expect(restarted.getLocalePreferences()).toEqual({ defaultLocale: 'fr', defaultVoiceLocale: 'de' })
    await restarted.applyStoredLanguage()
    expect(i18n.t('common:reload')).toBe('Recharger')
  })

  it.each([
    [null, 'en', 'en-us'],
    ['{"defaultLocale":"f', 'en', 'en-us'],
    ['{"defaultLocale":7,"defaultVoiceLocale":"de"}', 'en', 'en-us'],
    ['{"defaultLocale":"pt","defaultVoiceLocale":"de"}', 'en', 'de'],
    ['{"defaultLocale":"fr-CA"}', 'fr', 'en-us'],
  ])('that are stored as %s read %s and %s', (content, defaultLocale, defaultVoiceLocale) => {
    mkdirSync(folder, { recursive: true })
    if (content !== null) writeFileSync(join(folder, 'localePreferences.json'), content)
    expect(start().locales.getLocalePreferences()).toEqual({ defaultLocale, defaultVoiceLocale })
  })
})

describe('preferences', () => {
  const defaults = { enabled: true, keys: ['alt'], holdMs: 1500 }
  it.each([
    [undefined, defaults],
    [{ enabled: 'no', keys: [], holdMs: '1500' }, defaults],
    [
      { keys: ['ctrl', 'x', 'ctrl', 'Alt'], holdMs: 100 },
      { ...defaults, keys: ['ctrl'], holdMs: 500 },
    ],
    [
      { enabled: false, holdMs: 5000 },
      { ...defaults, enabled: false, holdMs: 3000 },
    ],
    [{ holdMs: 750.5 }, { ...defaults, holdMs: 750.5 }],
    [{ holdMs: Number.POSITIVE_INFINITY }, defaults],
  ])('holding a key with %j resolves to %j', (holdToDictate, resolved) => {
    expect(resolveHoldToDictateSettings({ holdToDictate } as Partial<LocalAppSettings>)).toEqual(resolved)
  })

  it('sounds are on unless switched off one by one', () => {
    const labels = soundFeedbackCategories.map((category) => `common:appSettings.sounds.events.${category}`)
    expect(labels.filter((label) => !i18n.exists(label))).toEqual([])
    const all = Object.fromEntries(soundFeedbackCategories.map((category) => [category, true]))
    expect(resolveSoundFeedbackPreferences({})).toEqual({ enabled: true, events: all })
    const soundFeedbackEvents = { errors: false, unknown: false }
    expect(resolveSoundFeedbackPreferences({ soundFeedbackEnabled: false, soundFeedbackEvents })).toEqual({
      enabled: false,
      events: { ...all, errors: false },
    })
  })
})
