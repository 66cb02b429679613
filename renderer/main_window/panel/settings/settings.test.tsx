// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useCameraControlsStore } from '#renderer/camera'
import { useDeviceStore } from '#renderer/controls'
import { ThemeContextLoader } from '#renderer/design-system'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { subscribe } from '#shared/events'
import { i18n } from '#shared/localization'
import { APP_SETTINGS, defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import { useDesktopPanelStore } from '../store/index.ts'
import { PanelQuickSettings, PanelSettingsButton } from './index.ts'

setI18n(i18n)
let main: FakeBridge
const headset = { deviceId: 'headset', label: 'Headset', kind: 'audioinput' } as MediaDeviceInfo
const stored = () => JSON.parse(localStorage.getItem(APP_SETTINGS) ?? '{}') as LocalAppSettings

beforeEach(() => {
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  localStorage.setItem(APP_SETTINGS, JSON.stringify(defaultLocalAppSettings))
  useDeviceStore.setState({ devices: [sampleDevice('computer')] })
  useDesktopPanelStore.setState({ isSettingsOpen: false, isCameraRunning: false })
  useVoiceCommandsStore.setState(useVoiceCommandsStore.getInitialState())
})
afterEach(cleanup)

const show = (path = '/computer') => {
  const element = (
    <>
      <PanelSettingsButton />
      <PanelQuickSettings />
    </>
  )
  const routes = ['/', '/:deviceId'].map((path) => ({ path, element }))
  render(
    <ThemeContextLoader>
      <RouterProvider router={createMemoryRouter(routes, { initialEntries: [path] })} />
    </ThemeContextLoader>,
  )
  fireEvent.click(screen.getByRole('button', { name: 'Settings' }))
}
const listen = (isListening: boolean) => act(() => useVoiceCommandsStore.setState({ isListening }))

test('what is about voice comes with it, and stays until the settings close', async () => {
  show()
  expect(screen.queryByRole('combobox', { name: 'Microphone' })).toBeNull()
  listen(true)
  const microphone = screen.getByRole('combobox', { name: 'Microphone' })
  expect(microphone).toHaveProperty('disabled', true)
  screen.getByRole('option', { name: 'No microphones found.' })
  listen(false)
  act(() => useVoiceCommandsStore.setState({ audioInputDevices: [headset] }))
  await act(async () => fireEvent.change(microphone, { target: { value: 'headset' } }))
  expect(stored()).toMatchObject({ preferredAudioInputDeviceId: 'headset' })

  fireEvent.click(screen.getByRole('button', { name: 'Settings' }))
  await waitFor(() => expect(screen.queryByRole('region', { name: 'Settings' })).toBeNull())
  fireEvent.click(screen.getByRole('button', { name: 'Settings' }))
  expect(screen.queryByRole('combobox', { name: 'Microphone' })).toBeNull()
})

test('another camera is chosen while the camera runs', async () => {
  useDesktopPanelStore.setState({ isCameraRunning: true })
  show()
  // First it finds those of this computer, which are none.
  await act(async () => undefined)
  const cameras = ['front', 'side'].map((deviceId) => ({ deviceId, label: deviceId }) as MediaDeviceInfo)
  await act(async () => useCameraControlsStore.setState({ videoInputDevices: cameras }))
  fireEvent.change(screen.getByRole('combobox', { name: 'Camera' }), { target: { value: 'side' } })
  expect(useCameraControlsStore.getState().preferredCameraId).toBe('side')
})

test('a switch of the device counts at once, and is sent to be saved', () => {
  show()
  fireEvent.click(screen.getByRole('switch', { name: 'Automatic Control Switching' }))
  const update = { isAutoProfileSwitchingEnabled: true }
  expect(useDeviceStore.getState().getLocalDevice('computer')).toMatchObject(update)
  expect(main.sent).toEqual([{ channel: 'panel-device-settings', args: [{ deviceId: 'computer', update }] }])
})

test('a size is seen while it is looked for, and kept when it is found', () => {
  show('/')
  expect(screen.queryByRole('switch')).toBeNull()
  const size = screen.getByRole('slider', { name: 'Text Size' })
  fireEvent.input(size, { target: { value: '18' } })
  screen.getByText('18px')
  expect(stored().uiScaleSize).toBe(16)
  size.dispatchEvent(new Event('change', { bubbles: true }))
  expect(stored().uiScaleSize).toBe(18)
})

test('the rest is set in the main window', () => {
  const asked: unknown[] = []
  const end = subscribe('navigateTo', (request) => asked.push(request))
  show()
  fireEvent.click(screen.getByRole('button', { name: 'Advanced Settings' }))
  const params = { selectedDeviceId: 'computer', scrollToSection: 'device' }
  expect(asked).toEqual([{ path: '/settings', params }])
  expect(useDesktopPanelStore.getState().isSettingsOpen).toBe(false)
  end()
})
