// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleDevice, sampleUser, servePreferences } from '#renderer/testing'
import { accountEndpoints } from '#shared/cloud'
import { subscribe } from '#shared/events'
import { CameraControlsProvider, deviceRef, followCameraSwitch, useCameraControlsStore } from './index.ts'

afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the panel has the camera controls turned on, beside what else is on', async () => {
  const bridge = new FakeBridge()
  Object.assign(window, { norvanta: bridge })
  const userPreferences = { isWarningConflictIndicatorsOptOut: true, featureFlags: ['enableMetrics'] }
  const cloud = servePreferences(new FakeCloud(), userPreferences)
  useCurrentUserStore.setState({ currentUser: { ...sampleUser, userPreferences } })
  followCameraSwitch()
  bridge.emit('panel-enable-camera-controls')
  await vi.waitFor(() =>
    expect(useCurrentUserStore.getState().isFeatureFlagEnabled('enableCameraControls')).toBe(true),
  )
  expect(cloud.callsOf(accountEndpoints.updateUserPreferences)).toMatchObject([
    { content: { ...userPreferences, featureFlags: ['enableMetrics', 'enableCameraControls'] } },
  ])
})

test('what the detector sees is written down until somebody ends it, or for five seconds', async () => {
  vi.useFakeTimers()
  const files: { blob: Blob; name: string }[] = []
  let blob = new Blob()
  vi.spyOn(URL, 'createObjectURL').mockImplementation((made) => {
    blob = made as Blob
    return 'blob:made'
  })
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    files.push({ blob, name: this.download })
  })
  const told: string[] = []
  const end = subscribe('alertSuccess', ({ message }) => told.push(message.split(/ data/)[0] ?? ''))
  deviceRef.current = sampleDevice('computer', { expressionSettings: { smiling: 70 } })
  render(<CameraControlsProvider>Panel</CameraControlsProvider>)
  const press = () => fireEvent.keyDown(document.body, { key: 'D', ctrlKey: true, shiftKey: true })
  press()
  expect(told, 'There is no picture').toEqual([])

  useCameraControlsStore.setState({ isReady: true })
  press()
  press()
  expect(files).toHaveLength(1)
  press()
  vi.advanceTimersByTime(5000)
  expect(told).toEqual([
    'Started recording face',
    'Stopped recording, downloading',
    'Started recording face',
    'Stopped recording, downloading',
  ])
  expect(files.map(({ name }) => name)).toEqual(['expressionData.json', 'expressionData.json'])
  expect(JSON.parse(await blob.text())).toMatchObject({ faces: [], settings: { smiling: 70 } })
  end()
})
