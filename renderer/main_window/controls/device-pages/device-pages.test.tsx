// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls/devices'
import { ThemeContextLoader } from '#renderer/design-system'
import { useDeviceSettingsStore } from '#renderer/settings'
import { FakeBridge, FakeCloud, loadPages, sampleDevice, serveDevices } from '#renderer/testing'
import { ApiResult, deviceEndpoints } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { deviceRoutes } from './index.ts'

await loadPages(deviceRoutes)

const computer = sampleDevice('computer')
const gameType = { id: 'game', supportsXboxControllerOutput: true }
const game = sampleDevice('game', {
  isConnected: true,
  device: { id: 'game', name: 'Space Race', deviceType: gameType },
})
const listing = {
  deviceTypeId: 'lamp',
  title: 'Lamp',
  shortDescription: 'Lights up.',
  markdownDescription: 'Plug it **in**.',
  isPublic: false,
}

let cloud: FakeCloud
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  cloud = serveDevices(new FakeCloud())
  useDeviceStore.getState().clearDevices()
  useDeviceStore.setState({ virtualDeviceId: 'computer' })
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

const open = async (address = '/devices') => {
  setI18n(i18n)
  const router = createMemoryRouter(
    [...deviceRoutes, { path: '/settings', element: 'settings' }, { path: '/', element: 'home' }],
    { initialEntries: [address] },
  )
  await act(async () =>
    render(
      <ThemeContextLoader>
        <RouterProvider router={router} />
      </ThemeContextLoader>,
    ),
  )
  return router
}

test('a device that is there can be controlled in the place of this computer', async () => {
  const openWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  useDeviceStore.getState().setDevices([computer, game])
  await open()
  const header = (name: string) => screen.findByRole('button', { name })
  const states = async () =>
    [await header('This computer'), await header('Space Race')].map(
      (card) => document.getElementById(card.getAttribute('aria-describedby') ?? '')?.textContent,
    )
  expect(await states()).toEqual(['Running', 'Connected'])
  fireEvent.click(await header('Space Race'))
  screen.getByText(/^Control this connected game/)
  fireEvent.click(screen.getByRole('button', { name: 'Control Space Race' }))
  expect(openWindow.mock.calls[0]?.[0]).toContain('#/overlay/devices/game/panel')
  expect(await states()).toEqual(['Connected', 'Running'])
  // The profile that it runs is chosen there now, but only computers have programs to follow.
  expect(screen.getAllByLabelText('Current Controls')).toHaveLength(1)
  expect(screen.queryByRole('switch', { name: 'Automatic Control Switching' })).toBeNull()
})

test('a device that is away tells since when, and leads to its settings', async () => {
  const modifiedDate = new Date(Date.now() - 2 * 24 * 60 * 60_000).toISOString()
  useDeviceStore.getState().setDevices([computer, { ...game, isConnected: false, modifiedDate }])
  const router = await open()
  const row = await screen.findByRole('button', { name: 'Space Race' })
  within(row).getByText('2 days ago')
  await act(async () => fireEvent.click(row))
  expect(router.state.location).toMatchObject({
    pathname: '/settings',
    state: { scrollToSection: 'device' },
  })
  expect(useDeviceSettingsStore.getState().selectedDeviceId).toBe('game')
})

test('automatic switching moves only once it is saved', async () => {
  const { showError, showSuccess } = useAlertsStore.getState()
  const told = { showError: vi.fn(showError), showSuccess: vi.fn(showSuccess) }
  useAlertsStore.setState(told)
  useDeviceStore.getState().setDevices([computer])
  useDeviceStore.getState().overrideAppSwitching()
  await open()
  const control = await screen.findByRole<HTMLInputElement>('switch', { name: 'Automatic Control Switching' })
  cloud.answer(deviceEndpoints.updateDevice, { resultType: 'Invalid', errors: [] })
  await act(async () => fireEvent.click(control))
  await waitFor(() => expect(told.showError).toHaveBeenCalledWith('Error saving connection.'))
  expect(control.checked).toBe(false)
  serveDevices(cloud)
  await act(async () => fireEvent.click(control))
  await waitFor(() => expect(told.showSuccess).toHaveBeenCalledWith('Connection saved.'))
  expect(control.checked).toBe(true)
  // Whoever switches it on has had enough of the profile that they chose by hand.
  expect(useDeviceStore.getState().isAutoProfileSwitchingDisabled()).toBe(false)
  useAlertsStore.setState({ showError, showSuccess })
})

test('what can be added is listed, and a type that no list names is fetched once', async () => {
  cloud
    .answer(deviceEndpoints.getDeviceTypes, [{ ...listing, externalLink: 'javascript:alert(1)' }])
    .answer(deviceEndpoints.getDeviceType, listing)
  await open('/devices/new')
  expect((await screen.findByRole('link', { name: 'Lamp' })).getAttribute('href')).toBe('#/devices/new/lamp')
  cleanup()

  useDeviceStore.getState().clearDevices()
  await open('/devices/new/lamp')
  await screen.findByRole('heading', { name: 'Lamp', level: 1 })
  screen.getByText(/^PREVIEW/)
  expect(cloud.callsOf(deviceEndpoints.getDeviceType)).toHaveLength(1)
  cleanup()

  const log = vi.spyOn(console, 'error').mockReturnValue()
  cloud.answer(deviceEndpoints.getDeviceType, ApiResult.NotFound())
  await open('/devices/new/other')
  await screen.findByText(/not currently available to the public/)
  expect(log.mock.calls[0]?.[0]).toBe('Failed to fetch device type listing:')
})
