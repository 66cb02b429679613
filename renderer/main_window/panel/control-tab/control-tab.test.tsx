// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { show } from '#renderer/design-system/testing'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge, sampleDevice, sampleProfile } from '#renderer/testing'
import type { CustomControl, Macro } from '#shared/devices'
import { subscribe } from '#shared/events'
import { i18n } from '#shared/localization'
import { filterPanelControlItems, macroToItem } from './control-items.ts'
import { usePanelAppControlsFilterStore } from './filter-store.ts'
import { PanelAppControlsList, tellFavorites } from './index.ts'

setI18n(i18n)

const macros: Macro[] = [
  { id: 'greeting', name: 'Greeting', commands: ['say hello'], events: [], isFavorite: true },
  { id: 'night', name: '', commands: ['good night'], events: [] },
  { id: 'jump', name: '', commands: ['hotkey_jump'], events: [] },
  { id: 'empty', name: '', commands: [], events: [] },
]
const controls: CustomControl[] = [
  { id: 'lights', name: 'Lights', commands: ['lights on'] },
  { id: 'norvanta-open-app', name: 'Open an app', commands: ['open'], isPrefixVoiceCommand: true },
  { id: 'norvanta-pause-camera', name: 'Pause', commands: ['pause camera'] },
]

/** Steps that have happened, in their order. */
let steps: unknown[]
let main: FakeBridge
let ends: (() => void)[]
beforeEach(() => {
  steps = []
  const keyboard = (appName: unknown) => steps.push(['keyboard to', appName]) > 0
  main = new FakeBridge({ 'panel-blur': keyboard })
  Object.assign(window, { norvanta: main })
  useDeviceStore.setState({ virtualDeviceId: 'computer' })
  useCurrentDeviceStore.setState({
    id: 'computer',
    device: sampleDevice('computer'),
    currentApp: 'Writer',
    currentProfile: sampleProfile('Writing', { configuration: { macros } }),
    tryCommandHandlers: [(command) => steps.push(command) > 0],
  })
  useGlobalCustomControlsStore
    .getState()
    .setAvailableCustomControls([{ deviceId: 'global', deviceTypeId: 'global', name: 'Norvanta', controls }])
  useVoiceCommandsStore.getState().updateDictationMode(false)
  ends = [
    subscribe('voiceCommandFinal', (event) => steps.push(event)),
    subscribe('voiceCommandDictation', (event) => steps.push(event)),
  ]
  show(<PanelAppControlsList />)
})
afterEach(() => {
  cleanup()
  for (const end of ends) end()
  usePanelAppControlsFilterStore.setState(usePanelAppControlsFilterStore.getInitialState())
})

const button = (name: RegExp | string) => screen.getByRole('button', { name })
/** Without the stars and the filters, which have no text. */
const listed = () =>
  screen.getAllByRole('button').flatMap(({ textContent }) => (textContent ? [textContent] : []))
const search = (text: string) => fireEvent.change(screen.getByRole('searchbox'), { target: { value: text } })

test('everything that does something when it is said can be found, by how it is given too', () => {
  const global = ['lights onLights', 'openOpen an app']
  expect(listed()).toEqual(['say helloGreeting', 'good night', 'Tap jump', '- no name -', ...global])
  fireEvent.click(button('Global'))
  expect(listed()).toEqual(global)
  fireEvent.click(button('Global'))
  fireEvent.click(button('Search commands'))
  expect(document.activeElement).toBe(screen.getByRole('searchbox'))
  search(' TAP ')
  expect(listed()).toEqual(['Tap jump'])
  search("say 'good")
  expect(listed()).toEqual(['good night'])
  search('zzz')
  expect(screen.getByRole('status').textContent).toBe('No commands found')
  // The panel itself hears of neither Escape: one empties the field, the next closes it.
  expect(fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Escape' })).toBe(false)
  expect(listed()).toContain('say helloGreeting')
  expect(fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Escape' })).toBe(false)
  expect(document.activeElement).toBe(button('Search commands'))
})

test('a macro that is named by its phrase is called by that alone, also after a change of language', () => {
  const names = ["Say 'my address'", 'My address at home', "Say it like 'my address'"]
  const inGerman = i18n.getFixedT('de')
  const named = names.map((name) =>
    macroToItem({ id: name, name, commands: ['my address'], events: [] }, inGerman),
  )
  expect(named.map(({ name }) => name)).toEqual(['my address', ...names.slice(1)])
})

test('favourites are macros, so none of them is global', () => {
  const items = macros.map((macro) => macroToItem(macro, i18n.t))
  expect(filterPanelControlItems(items, '', true, false, i18n.t).map(({ id }) => id)).toEqual(['greeting'])
  expect(filterPanelControlItems(items, '', true, true, i18n.t)).toEqual([])
})

test('a star shows at once, and the main window learns of it', () => {
  ends.push(tellFavorites())
  fireEvent.click(button('Add Tap jump to favorites'))
  fireEvent.click(button('Favorites'))
  expect(listed()).toEqual(['say helloGreeting', 'Tap jump'])
  const favorites = { greeting: true, night: false, jump: true, empty: false }
  const told = { profileId: 'writing', favorites, dirty: true }
  expect(main.sent.splice(0)).toEqual([
    { channel: 'controls-favorites', args: [{ requestId: null, ...told }] },
  ])
  main.emit('controls-ask-favorites', 'question')
  expect(main.sent).toEqual([{ channel: 'controls-favorites', args: [{ requestId: 'question', ...told }] }])
})

test('what is pressed acts in the program, as if it had been said', async () => {
  fireEvent.click(button('- no name -'))
  fireEvent.click(button('Greeting'))
  await waitFor(() => expect(steps).toEqual([['keyboard to', 'Writer'], 'say hello']))
  steps.length = 0
  fireEvent.click(button(/Lights/))
  await waitFor(() =>
    expect(steps).toEqual([['keyboard to', 'Writer'], { text: 'lights on', isVoice: false }]),
  )
  steps.length = 0
  act(() => useVoiceCommandsStore.getState().updateDictationMode(true))
  fireEvent.click(button(/Lights/))
  await waitFor(() =>
    expect(steps).toEqual([['keyboard to', 'Writer'], { text: 'lights on', commandOnly: true }]),
  )
})

test('what needs more words only says so', () => {
  fireEvent.click(button(/Open an app/))
  expect(useAlertsStore.getState().warning).toMatch(/prefix command/)
  expect(steps).toEqual([])
})
