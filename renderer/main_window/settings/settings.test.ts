// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { ApiResult } from '#shared/cloud'
import { APP_SETTINGS, defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import { selectDeviceForSettings, useDeviceSettingsStore } from './device-settings-store.ts'
import { useLocalSettingsStore } from './local-settings-store.ts'
import { changedLocalAppSettings, readLocalAppSettings, saveLocalAppSettings } from './stored-settings.ts'

let bridge: FakeBridge
const local = () => useLocalSettingsStore.getState()
const device = () => useDeviceSettingsStore.getState()
const theme = { setScaleSize: vi.fn(), setPanelButtonScaleSize: vi.fn() }
const stored = () => JSON.parse(localStorage.getItem(APP_SETTINGS) ?? 'null') as LocalAppSettings

beforeEach(() => {
  bridge = new FakeBridge()
  Object.assign(window, { norvanta: bridge })
  vi.spyOn(console, 'error').mockReturnValue()
  vi.clearAllMocks()
  localStorage.clear()
  local().discardDraft()
})

test('a change reaches storage and the main process once, beside what is stored already', () => {
  saveLocalAppSettings({ uiThemeType: 'dark' })
  local().updateDraft('globalShortcuts.togglePanel', 'Alt+O')
  local().updateDraft('uiScaleSize', 18)
  // Another window changes something else meanwhile.
  saveLocalAppSettings({ panelPosition: 'left' })
  bridge.sent.length = 0
  local().commitDraft(theme)
  local().commitDraft(theme)

  const { globalShortcuts } = defaultLocalAppSettings
  expect(stored()).toEqual({
    ...defaultLocalAppSettings,
    uiThemeType: 'dark',
    panelPosition: 'left',
    uiScaleSize: 18,
    globalShortcuts: { ...globalShortcuts, togglePanel: 'Alt+O' },
  })
  expect(globalShortcuts.togglePanel).toBe('Alt+P')
  expect(bridge.sent).toEqual([
    { channel: 'settings-updated', args: [stored()] },
    {
      channel: 'workflow-folders-updated',
      args: [{ workspaceFolderPath: null, restrictToFolder: false, newFileFolderPath: null }],
    },
    { channel: 'workflow-templates-updated', args: [{ docx: null, pptx: null, xlsx: null }] },
  ])
  expect(theme.setScaleSize.mock.calls).toEqual([[18]])
})

test('what changes elsewhere while somebody edits is neither lost nor in the way', () => {
  local().updateDraft('uiScaleSize', 20)
  local().syncExternalDraft({ ...defaultLocalAppSettings, uiScaleSize: 12, restrictAiToFolder: true })
  expect(local()).toMatchObject({ draft: { uiScaleSize: 20, restrictAiToFolder: true }, hasChanges: true })
  local().discardDraft()
  expect(local().draft).toMatchObject({ uiScaleSize: 12, restrictAiToFolder: true })
})

test.each(['{broken', 'null', '[1]', '"text"'])(
  'stored settings that read %s are the default ones',
  (text) => {
    localStorage.setItem(APP_SETTINGS, text)
    expect(readLocalAppSettings()).toEqual(defaultLocalAppSettings)
  },
)

test('a change inside a record is a change of the whole record', () => {
  const documentTemplates = { docx: 'C:\\letter.docx', pptx: null, xlsx: null }
  const after: Partial<LocalAppSettings> = { ...defaultLocalAppSettings, documentTemplates }
  delete after.uiScaleSize
  expect(changedLocalAppSettings(defaultLocalAppSettings, after)).toEqual({
    documentTemplates,
    uiScaleSize: undefined,
  })
})

test("a device's draft stays until it is saved, and the account's record stays as it is", async () => {
  const desk = sampleDevice('desk')
  selectDeviceForSettings('desk')
  useDeviceSettingsStore.setState({ draft: null, hasChanges: true })
  expect(await device().commitDraft(vi.fn())).toEqual(ApiResult.Invalid('No draft to commit'))

  device().initDraft(desk)
  expect(await device().commitDraft(vi.fn())).toEqual(ApiResult.Ok(desk))
  device().updateDraft('device.name', 'Mine')
  expect(desk).toMatchObject({ device: { name: 'The desk' } })

  await device().commitDraft(async () => ApiResult.NotFound('Gone'))
  expect(device()).toMatchObject({ hasChanges: true, errors: ['Gone'], isLoading: false })
  await device().commitDraft(async () => Promise.reject(new Error('Broken')))
  expect(device()).toMatchObject({ hasChanges: true, errors: ['Broken'], isLoading: false })

  await device().commitDraft(async (_, changed) => {
    device().updateDraft('nameOverride', 'Written while it was saved')
    return ApiResult.Ok(changed)
  })
  expect(device()).toMatchObject({ hasChanges: true, errors: [] })
  await device().commitDraft(async (id, changed) => ApiResult.Ok({ ...changed, name: `${id}, saved` }))
  expect(device()).toMatchObject({
    draft: { name: 'desk, saved', nameOverride: 'Written while it was saved' },
    hasChanges: false,
  })
})
