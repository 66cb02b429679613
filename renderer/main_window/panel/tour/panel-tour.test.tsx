// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react'
import { act, type MouseEvent } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useCurrentDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge } from '#renderer/testing'
import { useTourStore } from '#renderer/tour'
import { LocalDeviceControlIds, RemoteDeviceControlIds } from '#shared/commands'
import { publish } from '#shared/events'
import { useDesktopPanelStore } from '../store/index.ts'
import { keyboardReturn } from '../voice/index.ts'
import { usePanelTourNavigation } from './index.ts'

const stepIndex = () => useTourStore.getState().stepIndex
const go = (direction: 'next' | 'prev') => act(() => useTourStore.getState().handleStepChange(direction))
const panel = () => useDesktopPanelStore.getState()
const say = (text: string) =>
  act(() => {
    publish('voiceCommandFinal', { text })
    vi.advanceTimersByTime(2000)
  })

beforeEach(() => {
  vi.useFakeTimers()
  Object.assign(window, { norvanta: new FakeBridge() })
  const control = (id: string, command: string) => ({ id, name: id, commands: [command] })
  const controls = [
    control(LocalDeviceControlIds.NorvantaClickByName, 'tap'),
    control(RemoteDeviceControlIds.NorvantaOpenApp, 'open'),
  ]
  useGlobalCustomControlsStore.setState({
    availableCustomControls: [{ controls }] as never,
  })
  useDesktopPanelStore.setState({ isVoiceRunning: false, isOpen: false })
  useVoiceCommandsStore.setState({ isDictationMode: false, isListening: false, errors: [] })
  useTourStore.setState({ source: 'panel' })
  useTourStore.getState().handleStopTour('', true)
  renderHook(() => usePanelTourNavigation())
})

afterEach(cleanup)

const begin = (key: string, at = 0) => act(() => useTourStore.getState().startTourFromKey('', key, at))

it('goes on when the microphone is turned on, and turns it on for whoever goes on without', () => {
  begin('microphone', 1)
  expect(panel().isOpen).toBe(true)
  act(() => panel().toggleVoiceRunning())
  expect(stepIndex(), 'It has to listen').toBe(1)
  act(() => useVoiceCommandsStore.setState({ isListening: true }))
  expect(stepIndex()).toBe(2)
  // It is on already: whoever comes back still sees the step, and isn't asked to press what turns it off.
  go('prev')
  const isDone = () => useTourStore.getState().doneStep === useTourStore.getState().steps[1]
  expect([stepIndex(), isDone()]).toEqual([1, true])
  act(() => panel().toggleVoiceRunning())
  expect([stepIndex(), isDone()]).toEqual([1, false])
  go('next')
  expect([stepIndex(), panel().isVoiceRunning]).toEqual([2, true])
})

/** What the tip says in the place of its own words. */
const trouble = () => useTourStore.getState().trouble
const NO_MICROPHONE = 'common:microphone.controls.status.failed'
const UNHEARD = { title: 'tour:unfinished.title', texts: [NO_MICROPHONE, 'tour:unfinished.microphone'] }

it('says once that no microphone can be used, and congratulates nobody who was never heard', () => {
  begin('microphone', 1)
  expect(trouble()).toBeNull()
  act(() => {
    panel().startVoice()
    useVoiceCommandsStore.setState({ errors: ['No microphone'] })
  })
  expect([stepIndex(), trouble()]).toEqual([1, { texts: [NO_MICROPHONE] }])
  go('next')
  expect([stepIndex(), trouble()]).toEqual([4, UNHEARD])
  go('prev')
  expect(stepIndex()).toBe(1)
  go('next')

  // One was connected in the end.
  act(() => useVoiceCommandsStore.setState({ isListening: true, errors: [] }))
  expect(trouble()).toBeNull()
})

it('shows each step to whoever is heard, also when the microphone fails for a moment', () => {
  begin('dictation', 1)
  act(() => {
    panel().startVoice()
    useVoiceCommandsStore.setState({ isListening: true })
  })
  act(() => useVoiceCommandsStore.setState({ isListening: false, errors: ['It was unplugged'] }))
  go('next')
  expect([stepIndex(), trouble()]).toEqual([3, { texts: [NO_MICROPHONE] }])
})

it('stays at a step whose microphone was on before, and only starts anew', () => {
  begin('dictation', 0)
  const isListening = (is: boolean) => act(() => useVoiceCommandsStore.setState({ isListening: is }))
  act(() => panel().startVoice())
  isListening(true)
  isListening(false)
  go('next')
  isListening(true)
  expect(stepIndex()).toBe(1)
})

it('misses the camera at the end when only the microphone works', () => {
  const last = 7
  begin('handsFreeComputerControl', last)
  act(() => {
    panel().startVoice()
    useVoiceCommandsStore.setState({ isListening: true })
  })
  expect(trouble()).toEqual({ title: 'tour:unfinished.title', texts: ['tour:unfinished.camera'] })
})

it('goes one step for a command, and none for one that presses a button', () => {
  begin('microphone', 2)
  say('scroll down')
  say('tap open')
  expect(stepIndex()).toBe(2)
  say('Open Spotify')
  expect(stepIndex()).toBe(3)
  say('tap next')
  expect(stepIndex()).toBe(3)
  say('scroll down')
  expect(stepIndex()).toBe(4)
})

it('counts what a command has done as its step', () => {
  begin('dictation', 3)
  act(() => {
    publish('voiceCommandFinal', { text: 'start dictation' })
    panel().startVoice()
    useVoiceCommandsStore.getState().updateDictationMode(true)
    vi.advanceTimersByTime(2000)
  })
  expect(stepIndex()).toBe(4)
  act(() => publish('voiceCommandDictation', { text: 'dear Robin' }))
  expect(stepIndex()).toBe(5)
  go('next')
  expect(useVoiceCommandsStore.getState().isDictationMode).toBe(false)
})

it('waits until somebody is in another program', () => {
  begin('dictation', 2)
  act(() => useCurrentDeviceStore.setState({ currentApp: 'Norvanta' }))
  expect(stepIndex()).toBe(2)
  act(() => useCurrentDeviceStore.setState({ currentApp: 'Writer' }))
  expect(stepIndex()).toBe(3)
})

it.each([
  ['nothing', '', null, 'auto'],
  ['a text that was sent', 'Shorter', 'Shorter', 'auto'],
  ['a text that somebody has begun', 'Shorter', null, 'summarize'],
])('brings the composer’s mode back unless a text was begun in it: %s', (_, composerText, sentText, mode) => {
  useDesktopPanelStore.setState({ panelMode: 'auto', composerText, sentText })
  begin('documentSummary')
  go('next')
  expect(panel().panelMode).toBe('summarize')
  act(() => useTourStore.getState().handleStopTour('', true))
  expect(panel().panelMode).toBe(mode)
})

it.each(['Writer', 'Norvanta'])(
  'doesn’t take the way back from a press on its buttons for a way to another program, with %s in front',
  async (currentApp) => {
    Object.assign(window, { norvanta: new FakeBridge({ 'panel-blur': () => true }) })
    const isInFront = (program: string) =>
      act(() => useCurrentDeviceStore.setState({ currentApp: program, previousApp: 'Writer' }))
    begin('dictation', 1)
    isInFront(currentApp)
    act(() => {
      useTourStore.getState().handleStepChange('next')
      keyboardReturn.onMouseDown({} as MouseEvent)
      keyboardReturn.onClick({ detail: 1 } as MouseEvent)
    })
    await act(() => vi.advanceTimersByTimeAsync(200))
    for (const program of ['Norvanta', 'Writer', 'Norvanta', 'Writer']) isInFront(program)
    expect(stepIndex()).toBe(2)
  },
)
