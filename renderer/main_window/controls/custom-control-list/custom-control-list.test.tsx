// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useDeviceStore } from '#renderer/controls/devices'
import { useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleDevice, sampleProfile } from '#renderer/testing'
import { ApiResult, controlEndpoints } from '#shared/cloud'
import type { CustomControl } from '#shared/devices'
import { defaultLocalePreferences, i18n } from '#shared/localization'
import { CustomControlsPage } from './index.ts'

const preferences = { ...defaultLocalePreferences, voiceModelUrl: '' }
const control = (id: string, ...commands: string[]): CustomControl => ({
  id,
  name: id,
  commands,
  defaultCommands: [id],
})
const group = (deviceId: string, deviceTypeId: string, ...controls: CustomControl[]) => ({
  deviceId,
  deviceTypeId,
  name: deviceId,
  controls,
})

let cloud: FakeCloud
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  setI18n(i18n)
  cloud = new FakeCloud().answer(controlEndpoints.updateAppInterfaceControls, {})
  useAlertsStore.setState({ error: null })
  useCurrentUserStore.setState({ userLocalePreferences: preferences })
  useProfilesStore.getState().clearProfiles()
  useDeviceStore.setState({ devices: [{ ...sampleDevice('lamp'), isConnected: true }] })
  useGlobalCustomControlsStore.setState({ customControlsLocale: defaultLocalePreferences.defaultVoiceLocale })
  useGlobalCustomControlsStore
    .getState()
    .setAvailableCustomControls([
      group('lamp', 'lamps', control('light', 'light on')),
      group('gone', 'radios', control('sound', 'louder')),
      group('typeless', 'typeless', control('never', 'never')),
      group('global', 'global', control('open', 'Open ', 'start')),
    ])
})
afterEach(() => {
  cleanup()
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
  vi.restoreAllMocks()
})

const show = () => {
  const router = createMemoryRouter(
    [
      { path: '/custom-controls', element: <CustomControlsPage /> },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: ['/custom-controls'] },
  )
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return () => router.state.location.pathname + router.state.location.search
}
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
const phrasesSent = () =>
  cloud.callsOf(controlEndpoints.updateAppInterfaceControls).map(({ content }) => content)

test('devices with controls follow those of Norvanta, the newest first, and say whether they are there', () => {
  show()
  const headings = screen.getAllByRole('heading', { level: 3 })
  expect(headings.map(({ parentElement }) => parentElement?.textContent)).toEqual(['gone-', 'lampRunning'])
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual([
    "open'Open ''start'",
    "sound'louder'",
    "light'light on'",
  ])
})

test('the phrases of a control are changed; empty ones and repeats are left out', async () => {
  show()
  press('open')
  const dialog = within(screen.getByRole('dialog', { name: 'open' }))
  const fields = () => dialog.getAllByRole<HTMLInputElement>('textbox')
  const add = (value: string) => {
    press('Add another input')
    const field = fields().at(-1)
    expect(document.activeElement).toBe(field)
    if (field) fireEvent.change(field, { target: { value } })
  }
  expect(fields().map(({ value }) => value)).toEqual(['Open ', 'start'])
  for (const phrase of ['start', 'Start', ' ', '']) add(phrase)
  await act(async () => press('Save'))
  expect(phrasesSent()).toMatchObject([
    { overrides: [{ appInterfaceControlId: 'open', commands: ['Open ', 'start', 'Start'] }] },
  ])
  expect(screen.queryByRole('dialog')).toBeNull()
  await waitFor(() => screen.getByText("'Start'"))

  cloud.answer(controlEndpoints.updateAppInterfaceControls, ApiResult.NoResponse())
  press('open')
  const texts = () => screen.getAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)
  const [first] = screen.getAllByRole('textbox')
  if (first) fireEvent.change(first, { target: { value: 'launch' } })
  await act(async () => press('Save'))
  await waitFor(() => expect(useAlertsStore.getState().error).toContain("'open'"))
  press('open')
  expect(texts()).toEqual(['launch', 'start', 'Start'])
  press('Cancel')
  press('open')
  expect(texts()).toEqual(['Open ', 'start', 'Start'])
})

test('whoever gives a control the phrase of another one is told, unless both can run', async () => {
  const prefix = { ...control('close app', 'shut'), isPrefixVoiceCommand: true }
  const globals = [control('open', 'start'), control('close', 'Close '), prefix]
  useGlobalCustomControlsStore
    .getState()
    .setAvailableCustomControls([
      group('lamp', 'lamps', control('light', 'light on')),
      group('global', 'global', ...globals),
    ])
  show()
  const warningAfter = async (phrase: string) => {
    useAlertsStore.setState({ warning: null })
    press('open')
    fireEvent.change(screen.getByRole('textbox'), { target: { value: phrase } })
    await act(async () => press('Save'))
    await waitFor(() => screen.getByText(`'${phrase}'`, { selector: 'button *' }))
    return useAlertsStore.getState().warning
  }
  expect(await warningAfter('begin')).toBeNull()
  expect(await warningAfter('Shut')).toBeNull()
  expect(await warningAfter('close')).toBe('“close” starts both open and close.')
  expect(await warningAfter('Light on')).toBe('“light on” starts both open and light.')
})

test('a phrase that app controls use too leads to the place that has it, unless somebody wants no warnings', async () => {
  const macros = ['hop', 'run'].map((id) => ({ id, name: id, commands: ['OPEN'], events: [] }))
  const commandKeyMappings = [{ key: 'enter', commands: ['louder'] }]
  useProfilesStore
    .getState()
    .addProfile(sampleProfile('Games', { configuration: { macros, commandKeyMappings } }))
  const path = show()
  const warnings = screen.getAllByRole('group').map(({ textContent }) => textContent)
  expect(warnings).toEqual([
    expect.stringMatching(/^Warning: Input configuration conflicts detected.* open .*Games.* open .*Games$/),
    expect.stringContaining('louder'),
  ])
  const links = screen.getAllByRole('link', { name: 'Games', hidden: true })
  expect(links).toHaveLength(3)
  await act(async () => links[2] && fireEvent.click(links[2]))
  expect(path()).toBe('/profiles/edit/games/advanced/keybindings?scrollToId=enter')
  cleanup()

  const userPreferences = { featureFlags: [], isWarningConflictIndicatorsOptOut: true }
  useCurrentUserStore.setState({ currentUser: { userPreferences } as never })
  show()
  expect(screen.queryByRole('group')).toBeNull()
})

test('whoever speaks another language now is offered their own controls in it, until that has worked', async () => {
  const own = { ...control('open', 'start'), defaultCommands: ['open'] }
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, { controls: [own] })
  await useGlobalCustomControlsStore.getState().initializeFromRemote(preferences)
  const german = { ...preferences, defaultVoiceLocale: 'de' as const }
  useCurrentUserStore.setState({ userLocalePreferences: german })
  // Those of Norvanta follow at once.
  await useGlobalCustomControlsStore.getState().translateCustomControls(german)
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, ApiResult.NoResponse())
  vi.spyOn(console, 'error').mockReturnValue()
  show()
  press('Reset Controls')
  press('Cancel')
  const reset = async () => {
    press('Reset Controls')
    screen.getByText(/to match .*German/)
    await act(async () => press('Yes, reset controls'))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  await reset()
  expect(useAlertsStore.getState().error).toMatch(/^There was an error resetting your controls/)
  cloud.answer(controlEndpoints.getUserAppInterfaceControls, {
    controls: [{ ...own, defaultCommands: ['öffne'] }],
  })
  await reset()
  expect(screen.queryByRole('button', { name: 'Reset Controls' })).toBeNull()
  screen.getByText("'öffne'")
})
