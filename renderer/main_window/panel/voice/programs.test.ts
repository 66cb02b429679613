// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge } from '#renderer/testing'
import type { SpeechMode } from '#shared/automation'
import { publish } from '#shared/events'
import { useSpeechRecognitionBridge } from './index.ts'

let main: FakeBridge
let mode: SpeechMode
const voice = () => useVoiceCommandsStore.getState()
const sent = () => main.sent.splice(0).map(({ channel, args }) => [channel, ...args])
const hear = () => publish('voiceHeard', { type: 'final', source: 'voice', text: 'hello' })

beforeEach(() => {
  mode = { isFollowed: false, captureOnly: false }
  main = new FakeBridge({ 'automation-speech-mode': () => mode })
  Object.assign(window, { norvanta: main })
})
afterEach(cleanup)

test('what is heard leaves the window only while programs may follow it', async () => {
  renderHook(() => useSpeechRecognitionBridge())
  await new Promise((resolve) => setTimeout(resolve))
  hear()
  voice().updateDictationMode(true)
  expect(sent()).toEqual([])
  main.emit('automation-speech-mode-changed', { isFollowed: true, captureOnly: true })
  hear()
  voice().updateDictationMode(false)
  const state = {
    isOn: false,
    listening: false,
    paused: false,
    whisperEnabled: false,
    selectedInputDeviceId: null,
  }
  expect(sent()).toEqual([
    ['automation-speech-state', { ...state, dictationMode: true }],
    ['automation-speech-heard', { type: 'final', source: 'voice', text: 'hello' }],
    ['automation-speech-state', { ...state, dictationMode: false }],
  ])
  publish('voiceTakenBack')
  expect([voice().isCaptureOnly, sent()]).toEqual([false, [['automation-speech-taken-back']]])
  main.emit('automation-speech-mode-changed', { isFollowed: false, captureOnly: false })
  hear()
  expect(sent()).toEqual([])
})

test('a panel that opens later learns that it is only listened to', async () => {
  mode = { isFollowed: true, captureOnly: true }
  const { unmount } = renderHook(() => useSpeechRecognitionBridge())
  await expect.poll(() => voice().isCaptureOnly).toBe(true)
  unmount()
  expect(voice().isCaptureOnly).toBe(false)
})

test('a program sees the microphones, and takes one that is there', async () => {
  const desk = { deviceId: 'desk', label: 'Desk', groupId: 'g' } as MediaDeviceInfo
  const updateDeviceList = async () => {}
  useVoiceCommandsStore.setState({ audioInputDevices: [desk], preferredInputDevice: null, updateDeviceList })
  renderHook(() => useSpeechRecognitionBridge())
  main.emit('automation-audio-inputs', { requestId: '1' })
  main.emit('automation-audio-inputs', { requestId: '2', deviceId: 'desk' })
  main.emit('automation-audio-inputs', { requestId: '3', deviceId: 'lamp' })
  await expect.poll(() => main.sent.length).toBeGreaterThan(2)
  const listed = sent().filter(([channel]) => channel === 'automation-audio-inputs-listed')
  const asListed = (selected: boolean) => [{ ...desk, isDefault: false, selected }]
  expect(listed.map(([, answer]) => answer)).toMatchObject([
    { requestId: '1', selectedDeviceId: null, devices: asListed(false) },
    { requestId: '2', selectedDeviceId: 'desk', devices: asListed(true) },
    { requestId: '3', error: 'not_found' },
  ])
})
