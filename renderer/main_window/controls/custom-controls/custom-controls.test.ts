// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { pageValues } from '#renderer/messaging'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleDevice } from '#renderer/testing'
import { ApiResult, controlEndpoints } from '#shared/cloud'
import type { CustomControl, UserDevice } from '#shared/devices'
import { subscribe } from '#shared/events'
import { defaultLocalePreferences, i18n } from '#shared/localization'
import { generateLocalDeviceControls, mergeLocalAndRemoteControls } from './built-in-controls.ts'
import { useGlobalCustomControlsStore } from './custom-controls-store.ts'
import { followControlChanges, useLocalDeviceControls, useSyncDeviceCustomControls } from './index.ts'

const controls = useGlobalCustomControlsStore.getState()
const state = () => useGlobalCustomControlsStore.getState()
const groupsOf = () =>
  state().availableCustomControls?.map((group) => [group.deviceId, ...group.controls.map(({ id }) => id)])
const control = (id: string, ...commands: string[]): CustomControl => ({
  id,
  name: id,
  commands,
  defaultCommands: commands,
})

const german = { ...defaultLocalePreferences, defaultVoiceLocale: 'de' as const }
const lamp = sampleDevice('lamp', { customControls: [control('light', 'light on')] })
const plain = sampleDevice('plain')
const unverified = sampleDevice('unverified', { isVerified: false, customControls: [control('x', 'x')] })

let cloud: FakeCloud
const hold = (...devices: UserDevice[]) => useDeviceStore.setState({ devices })
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  controls.clear()
  hold(lamp, plain, unverified)
  useCurrentDeviceStore.setState({ id: 'lamp' })
  cloud = new FakeCloud()
    .answer(controlEndpoints.getUserAppInterfaceControls, { controls: [control('open', 'open')] })
    .answer(controlEndpoints.getDeviceTypeCustomControls, { controls: [] })
    .answer(controlEndpoints.getDeviceCustomControls, { controls: [control('own', 'mine')] })
    .answer(controlEndpoints.updateAppInterfaceControls, {})
    .answer(controlEndpoints.updateCustomUserDeviceControls, {})
})

test('controls come from the account, and from this computer when it is away', async () => {
  expect((await controls.initializeFromRemote(german)).resultType).toBe('Ok')
  expect(cloud.callsOf(controlEndpoints.getUserAppInterfaceControls)).toMatchObject([
    { content: { locale: 'de' } },
  ])
  const groups = [
    ['lamp', 'light'],
    ['global', 'open'],
  ]
  expect(groupsOf()).toEqual(groups)

  // The global ones didn't come: the last that were known still work, and are kept.
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, ApiResult.NoResponse())
  expect((await controls.initializeFromRemote(german)).resultType).toBe('NoResponse')
  expect(groupsOf()).toEqual(groups)
  useGlobalCustomControlsStore.setState(useGlobalCustomControlsStore.getInitialState())
  controls.initializeFromStorage(german)
  expect(groupsOf()).toEqual(groups)

  hold(plain)
  controls.initializeFromStorage(german)
  expect(groupsOf()).toEqual([['global', 'open']])
})

test('phrases that are saved while the cloud is asked for the controls outlive its older answer', async () => {
  await controls.initializeFromRemote(german)
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, () => {
    controls.applyPhrases('global', new Map([['open', ['unlock']]]))
    return { controls: [control('open', 'open')] }
  })
  await controls.initializeFromRemote(german)
  expect(state().availableCustomControls?.at(-1)?.controls).toMatchObject([{ commands: ['unlock'] }])
})

test('a damaged copy changes nothing', () => {
  localStorage.setItem('CUSTOM_CONTROLS', '{}')
  controls.initializeFromStorage(german)
  expect(state()).toMatchObject({
    availableCustomControls: undefined,
    errors: ['Failed to parse custom controls from local storage.'],
  })
})

test('the voice hears phrases for each of its states, but none of devices without a type', async () => {
  const typeless = sampleDevice('typeless', {
    device: { id: 'typeless', name: 'Typeless' },
    customControls: [{ ...control('never', 'never'), allowWhenVoicePaused: true }],
  })
  const told: Set<string>[] = []
  const end = subscribe('update-voice-dictation-controls', (phrases) => told.push(phrases))
  hold(
    typeless,
    sampleDevice('tv', {
      customControls: [{ ...control('stop', 'stop', 'halt'), allowWhenDictating: true }],
    }),
  )
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, {
    controls: [
      { ...control('open', 'open'), isPrefixVoiceCommand: true },
      { ...control('listen', 'listen'), allowWhenVoicePaused: true },
    ],
  })
  await controls.initializeFromRemote(german)
  expect(state().voicePausedCustomControls).toEqual(new Set(['listen']))
  expect(state().voicePrefixCustomControls).toEqual(new Set(['open']))
  expect(told).toEqual([new Set(['stop', 'halt'])])
  end()
})

test('groups come and go with the devices', async () => {
  await controls.initializeFromRemote(german)
  const end = followControlChanges()
  const { unmount } = renderHook(useSyncDeviceCustomControls)
  hold(lamp, unverified, sampleDevice('new'))
  await vi.waitFor(() =>
    expect(groupsOf()).toEqual([
      ['lamp', 'light'],
      ['global', 'open'],
      ['new', 'own'],
    ]),
  )
  hold(unverified)
  await vi.waitFor(() => expect(groupsOf()).toEqual([['global', 'open']]))
  expect(state().currentDeviceControls).toMatchObject({ global: [{ id: 'open' }], device: [] })
  unmount()
  end()
})

test('a device brings its own controls, or those of its type', async () => {
  await controls.initializeFromRemote(german)
  cloud.answer(controlEndpoints.getDeviceTypeCustomControls, { controls: [control('typical', 'go')] })
  for (const device of [plain, plain, lamp])
    expect((await controls.addDeviceCustomControls(device)).resultType).toBe('Ok')
  expect(groupsOf()).toEqual([
    ['lamp', 'light'],
    ['global', 'open'],
    ['plain', 'typical'],
  ])
  vi.spyOn(console, 'error').mockReturnValueOnce()
  cloud.answer(controlEndpoints.getDeviceTypeCustomControls, () => Promise.reject(new Error('Broken')))
  expect((await controls.addDeviceCustomControls(sampleDevice('new'))).resultType).toBe('Unexpected')
  expect(state()).toMatchObject({ errors: ['Error: Broken'], isLoading: false })
})

test('a reset that fails leaves the controls in their language', async () => {
  await controls.initializeFromRemote(german)
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, ApiResult.NoResponse())
  await expect(controls.resetCustomControls(defaultLocalePreferences)).rejects.toThrow()
  expect(state()).toMatchObject({ customControlsLocale: 'de', resetDeviceControls: false })
})

test('the first phrase that somebody chooses is in the language that they speak by then', async () => {
  await controls.initializeFromRemote(defaultLocalePreferences)
  await controls.translateCustomControls(german)
  controls.applyPhrases('global', new Map([['open', ['hol mir']]]))
  expect(state().ownPhrasesLocale).toBe('de')
})

test('news of phrases that come before the controls leave what is kept of these', async () => {
  await controls.initializeFromRemote(german)
  const before = { ...localStorage }
  useGlobalCustomControlsStore.setState({ availableCustomControls: undefined, customControlsLocale: 'en-us' })
  controls.applyPhrases('global', new Map([['open', ['hol mir']]]))
  expect({ ...localStorage }).toEqual(before)
})

test('a reset gives every control its first phrases back in the account, too', async () => {
  const open = { ...control('open', 'bring me'), defaultCommands: ['öffne'] }
  const customDeviceTypeControlOverrides = [{ deviceTypeCustomControlId: 'light', commands: ['light on'] }]
  hold(
    sampleDevice('lamp', {
      customControls: [control('light', 'Licht an')],
      customDeviceTypeControlOverrides,
    }),
  )
  cloud
    .answer(controlEndpoints.getUserAppInterfaceControls, { controls: [open, control('close', 'schließe')] })
    .answer(controlEndpoints.updateDeviceCustomControls, ApiResult.NoResponse())
  await controls.initializeFromRemote(defaultLocalePreferences)
  await expect(controls.resetCustomControls(german)).rejects.toThrow()
  expect(state().ownPhrasesLocale).toBe('en-us')

  cloud.answer(controlEndpoints.updateDeviceCustomControls, {})
  await controls.resetCustomControls(german)
  const phrases = state().availableCustomControls?.flatMap((group) =>
    group.controls.flatMap((one) => one.commands),
  )
  expect(phrases).toEqual(['Licht an', 'öffne', 'schließe'])
  expect(cloud.callsOf(controlEndpoints.updateAppInterfaceControls).at(-1)?.content).toEqual({
    overrides: [{ appInterfaceControlId: 'open', commands: [] }],
  })
})

test('own phrases take effect when the account has them; without any the first ones are back', async () => {
  await controls.initializeFromRemote(german)
  const phrases = () => state().availableCustomControls?.at(-1)?.controls[0]?.commands
  await controls.updateAppInterfaceControls([{ appInterfaceControlId: 'open', commands: ['launch'] }])
  expect(phrases()).toEqual(['launch'])
  cloud.answer(controlEndpoints.updateAppInterfaceControls, ApiResult.NoResponse())
  await controls.updateAppInterfaceControls([{ appInterfaceControlId: 'open', commands: ['start'] }])
  expect(phrases()).toEqual(['launch'])
  controls.applyPhrases('global', new Map([['open', []]]))
  expect(phrases()).toEqual(['open'])
})

const prefix = (id: string, ...commands: string[]) => ({
  ...control(id, ...commands),
  isPrefixVoiceCommand: true,
})
test.each([
  ['Close current.', 'close-focused', undefined],
  ['close Word', 'close', 'Word'],
  ['close the door, please', 'close-door', 'please'],
  ['closet', undefined, undefined],
  ['close', undefined, undefined],
  ['打开微信', 'open', '微信'],
  ['light on', 'light', undefined],
])('"%s" fires %s with "%s"', (text, id, rest) => {
  controls.setAvailableCustomControls([
    { deviceId: 'lamp', deviceTypeId: 'lamps', name: 'Lamp', controls: [control('light', 'Light on')] },
    { deviceId: 'other', deviceTypeId: 'others', name: 'Other', controls: [control('foreign', 'closet')] },
    {
      deviceId: 'global',
      deviceTypeId: 'global',
      name: 'Norvanta',
      controls: [
        prefix('close', 'close'),
        control('close-focused', 'close current'),
        prefix('close-door', 'close the door'),
        prefix('open', '打开'),
      ],
    },
  ])
  const macro = controls.getFinalControlMacro(text)
  expect(macro?.events[0]?.deviceTypeCustomActionId).toBe(id)
  expect(macro?.events[0]?.additionalInputContent).toBe(rest)
  if (macro)
    expect(macro).toMatchObject({
      name: id,
      commands: [text],
      events: [{ deviceTypeId: id === 'light' ? 'lamps' : 'global' }],
    })
})

test('what somebody can’t do without who only speaks is heard on every device, and by its first phrases, too', () => {
  const press = { ...control('norvanta-click-by-name', 'tap'), isPrefixVoiceCommand: true }
  const resume = {
    ...control('norvanta-resume-voice-controls', 'zzyzx'),
    defaultCommands: ['start listening'],
    allowWhenVoicePaused: true,
  }
  const group = (deviceId: string, ...own: CustomControl[]) => ({
    deviceId,
    deviceTypeId: `${deviceId}s`,
    name: deviceId,
    controls: own,
  })
  const placeOf = (text: string) => controls.getFinalControlMacro(text)?.events[0]?.deviceTypeId
  useDeviceStore.setState({ virtualDeviceId: 'computer' })
  const own = group('computer', press, control('norvanta-minimize-focused-app', 'minimise'))
  controls.setAvailableCustomControls([
    own,
    group('lamp', control('light', 'light on')),
    group('global', resume),
  ])
  controls.resetVoiceCustomControls()
  expect([placeOf('tap this computer'), placeOf('minimise')]).toEqual(['computers', undefined])
  expect([placeOf('start listening'), placeOf('zzyzx')]).toEqual(['globals', 'globals'])
  expect(state().voicePausedCustomControls).toEqual(new Set(['zzyzx', 'start listening']))

  controls.setAvailableCustomControls([own, group('lamp', press)])
  expect(placeOf('tap save'), 'Another computer has its own buttons').toBe('lamps')
})

test('every control for which there are phrases can be said', async () => {
  const key = 'common:customControls.deviceControls.controls'
  const texts = i18n.t(key, { returnObjects: true }) as Record<string, { commands?: string[] }>
  const made = await generateLocalDeviceControls('en-gb')
  expect(made.map(({ id }) => id).sort()).toEqual(
    Object.keys(texts)
      .filter((id) => texts[id]?.commands)
      .sort(),
  )
})

test('this computer’s own controls speak a new language also when they are made twice at once', async () => {
  const made = await Promise.all([generateLocalDeviceControls('it'), generateLocalDeviceControls('it')])
  const minimize = made.map((controls) => controls[0]?.commands)
  expect(minimize).toEqual([['riduci a icona'], ['riduci a icona']])
})

test('this computer’s own controls speak the user’s language and keep the user’s own phrases', async () => {
  const english = await generateLocalDeviceControls('en-gb')
  expect(english.find(({ id }) => id === 'norvanta-click-by-name')).toMatchObject({
    commands: ['tap', 'click', 'hit', 'navigate to', 'go to'],
    isPrefixVoiceCommand: true,
  })
  const [minimize, maximize, ...others] = english
  if (!minimize || !maximize) throw new Error('Controls are missing')
  const stored = [
    { ...minimize, commands: ['away'] },
    maximize,
    control('norvanta-close-app', 'close'),
    control('foreign', 'x'),
  ]
  const chinese = await generateLocalDeviceControls('zh-hans')
  const { controls: merged } = mergeLocalAndRemoteControls(stored, chinese)
  expect(merged).toHaveLength(others.length + 3)
  expect(merged.slice(0, 3).map(({ commands }) => commands)).toEqual([['away'], ['最大化'], ['close']])
  expect(mergeLocalAndRemoteControls(merged, chinese).controls).toEqual(merged)
})

test('whoever speaks another language can say Norvanta’s phrases in it at once, and keeps their own', async () => {
  const [minimize, ...others] = await generateLocalDeviceControls('en-us')
  if (!minimize) throw new Error('Controls are missing')
  const stored = [{ ...minimize, commands: ['away'] }, ...others]
  cloud.answer(controlEndpoints.getDeviceCustomControls, () => ({ controls: structuredClone(stored) }))
  useDeviceStore.setState({ virtualDeviceId: 'lamp' })
  useAuthStore.setState({ isLoadingDataComplete: true })
  await controls.initializeFromRemote(defaultLocalePreferences, 'lamp')
  useCurrentUserStore.setState({ userLocalePreferences: { ...defaultLocalePreferences, voiceModelUrl: '' } })
  renderHook(useLocalDeviceControls)

  // There is no German model yet, so English is heard.
  const { voiceModelUrl } = pageValues().config
  act(() =>
    useCurrentUserStore.setState({ voiceModelUrl, userLocalePreferences: { ...german, voiceModelUrl } }),
  )
  expect(state().customControlsLocale).toBe('en-us')

  act(() => useCurrentUserStore.setState({ voiceModelUrl: 'german' }))
  await vi.waitFor(() => expect(state().voicePrefixCustomControls).toContain('tippe auf'))
  const own = state().availableCustomControls?.find(({ deviceId }) => deviceId === 'lamp')?.controls[0]
  expect(own?.commands).toEqual(['away'])
})
