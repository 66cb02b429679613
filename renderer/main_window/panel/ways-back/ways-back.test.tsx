// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useCameraControlsStore } from '#renderer/camera'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { noteClick } from '#renderer/controls/commands'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { publish } from '#shared/events'
import { useWaysBack } from './index.ts'

const warning = () => useAlertsStore.getState().warning
const show = () =>
  renderHook(
    () => {
      useWaysBack()
      return useLocation().pathname
    },
    { wrapper: MemoryRouter },
  ).result
const bind = (id: string, more = {}) =>
  act(() => useCurrentDeviceStore.setState({ id, device: sampleDevice(id, more) }))

/** Long after whatever was pressed in the test before. */
let begunAfterMs = 0
beforeEach(() => {
  vi.useFakeTimers()
  begunAfterMs += 600_000
  vi.advanceTimersByTime(begunAfterMs)
  Object.assign(window, { norvanta: new FakeBridge() })
  useAlertsStore.setState({ warning: null })
  useDeviceStore.setState({ virtualDeviceId: 'computer' })
  bind('computer', { isAutoListen: true })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('a microphone that somebody chose by voice gives way to the last one, unless it hears them', () => {
  const microphone = (deviceId: string) => ({ deviceId, label: deviceId }) as MediaDeviceInfo
  const chosen = () => useVoiceCommandsStore.getState().preferredInputDevice?.deviceId
  const choose = (id: string) => useVoiceCommandsStore.setState({ preferredInputDevice: microphone(id) })
  choose('headset')
  show()
  noteClick('voice')
  choose('drawer')
  vi.advanceTimersByTime(20_000)
  expect([chosen(), warning()]).toEqual(['headset', expect.stringMatching(/^Nobody was heard/)])

  noteClick('voice')
  choose('desk')
  publish('voiceHeard', { type: 'final', source: 'voice', text: 'scroll down' })
  vi.advanceTimersByTime(20_000)
  expect(chosen()).toBe('desk')
  choose('drawer')
  vi.advanceTimersByTime(20_000)
  expect(chosen(), 'A hand chose it').toBe('drawer')
})

test('a face that has turned to another device comes back with a smile that it holds', () => {
  let smile: (() => void) | null = null
  useCameraControlsStore.setState({ answerWithSmile: (answer) => (smile = answer) })
  const path = show()
  bind('console')
  expect([smile, warning()], 'A hand has turned there').toEqual([null, null])
  bind('computer')
  noteClick('face')
  bind('console')
  expect(warning()).toMatch(/^You control “The console” now. Hold a smile/)
  act(() => smile?.())
  expect(path.current).toBe('/overlay/devices/computer/panel')
})

test('who has their microphone no longer start by itself is told what that means, if they can only speak', () => {
  show()
  bind('computer', { isAutoListen: false })
  expect(warning()).toBeNull()
  bind('computer', { isAutoListen: true })
  noteClick('voice')
  bind('computer', { isAutoListen: false })
  expect(warning()).toMatch(/^From the next start on/)
})
