// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { useCurrentUserStore } from '#renderer/session'
import { useVoiceCommandsStore } from '#renderer/speech'
import { FakeBridge, FakeEars, sampleDevice, sampleUser } from '#renderer/testing'
import { defaultGenAISettings } from '#shared/devices'
import type { HoldDictationForm, HoldDictationProgress, HoldDictationSegment } from '#shared/speech'
import { useHoldToDictateSession } from '../index.ts'

let main: FakeBridge
let ears: FakeEars
const voice = () => useVoiceCommandsStore.getState()

beforeEach(() => {
  main = new FakeBridge()
  ears = new FakeEars()
  Object.assign(window, { norvanta: main })
  const device = sampleDevice('computer')
  useDeviceStore.setState({ devices: [device], virtualDeviceId: 'computer' })
  useCurrentDeviceStore.setState({ id: 'computer', device })
  renderHook(() => useHoldToDictateSession())
})
afterEach(() => {
  cleanup()
  ears.remove()
})

const hold = (sessionId: string, form: HoldDictationForm = 'text') => {
  main.emit('hold-dictation-arm', form)
  main.emit('hold-dictation-start', { sessionId, form })
}
/** What the main process got of this dictation. */
const segments = (sessionId: string) =>
  main.sent
    .filter(({ channel, args }) => channel === 'hold-dictation-segment' && args[0] === sessionId)
    .map(({ args }) => args[1] as HoldDictationSegment)
const last = async (sessionId: string) => {
  await expect.poll(() => segments(sessionId).at(-1)?.isFinal).toBe(true)
  return segments(sessionId).at(-1)
}
const count = (channel: string) => main.sent.filter((message) => message.channel === channel).length

test('a held dictation arrives utterance by utterance, and its last words when the keys are let go', async () => {
  await voice().loadVoiceModel('model')
  hold('a')
  await expect.poll(() => count('sound-hold-ready')).toBe(1)
  expect([voice().holdDictationPhase, voice().holdDictationAudio !== null]).toEqual(['listening', true])
  ears.hear('dear ada')
  ears.lastWords = 'see you soon'
  main.emit('hold-dictation-stop', 'another')
  main.emit('hold-dictation-stop', 'a')
  expect(await last('a')).toEqual({
    text: 'see you soon',
    isFinal: true,
    diagnostics: 'Microphone, 48000 Hz, live',
  })
  expect(segments('a')).toHaveLength(2)
  expect(segments('a')[0]).toEqual({ text: 'dear ada', isFinal: false })
  expect(ears.tracks.map(({ isOpen }) => isOpen)).toEqual([false])
  expect(voice().holdDictationAudio).toBe(null)
})

test('keys that were held for something else open the microphone and close it', async () => {
  main.emit('hold-dictation-arm', 'audio')
  await expect.poll(() => ears.tracks).toHaveLength(1)
  main.emit('hold-dictation-disarm')
  main.emit('hold-dictation-arm', 'audio')
  // It may be let go before the microphone has opened.
  main.emit('hold-dictation-disarm')
  await expect.poll(() => ears.tracks.every(({ isOpen }) => !isOpen)).toBe(true)
  expect(main.sent.map(({ channel }) => channel)).toEqual(['hold-dictation-capabilities'])
})

test('no word is lost while the language loads, and the main process knows that it has to wait', async () => {
  let finishLoading = () => {}
  ears.loading = new Promise((resolve) => {
    finishLoading = resolve
  })
  localStorage.setItem('VOICE_MODEL_URL', 'slow-model')
  hold('b')
  await expect.poll(() => count('sound-hold-ready')).toBe(1)
  ears.sound(new Float32Array(128).fill(7))
  main.emit('hold-dictation-stop', 'b')
  await expect.poll(() => count('hold-dictation-underway')).toBeGreaterThan(0)
  expect(useAlertsStore.getState().warning).toContain('What you said is kept')
  ears.lastWords = 'dear ada'
  finishLoading()
  expect(await last('b')).toMatchObject({ text: 'dear ada' })
  const heard = ears.engines.at(-1)?.sent.filter(({ action }) => action === 'audioChunk')
  expect(heard?.map(({ data }) => data?.[0])).toEqual([7])
})

test('Whisper gets a piece whenever somebody pauses, and then the rest', async () => {
  hold('c', 'audio')
  await expect.poll(() => count('sound-hold-ready')).toBe(1)
  const say = (seconds: number, loudness: number) =>
    ears.sound(new Float32Array(seconds * 16_000).fill(loudness))
  say(7, 16_384)
  say(0.5, 100)
  say(2, -16_384)
  await expect.poll(() => segments('c')).toHaveLength(1)
  main.emit('hold-dictation-stop', 'c')
  const { audio } = (await last('c')) ?? {}
  const [piece] = segments('c')
  expect([piece?.audio?.length, piece?.audio?.[0]]).toEqual([7.4 * 16_000, 0.5])
  expect([audio?.length, audio?.at(-1)]).toEqual([2.1 * 16_000, -0.5])
  expect(ears.created).toEqual([])
})

test('people are told when nothing can be heard, or written down', async () => {
  const { showError } = useAlertsStore.getState()
  const told = vi.fn()
  useAlertsStore.setState({ showError: told })
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  ears.isMicrophoneThere = false
  ears.answersLoad = false
  localStorage.setItem('VOICE_MODEL_URL', 'broken-model')
  hold('d')
  await expect.poll(() => told.mock.calls).toEqual([[expect.stringContaining('No microphone')]])
  expect(count('sound-hold-ready')).toBe(0)
  expect(voice().holdDictationPhase).toBe('idle')
  main.emit('hold-dictation-stop', 'd')
  expect(await last('d')).toEqual({ text: '', isFinal: true, diagnostics: 'none' })
  expect(told).toHaveBeenLastCalledWith(expect.stringContaining("couldn't be written down"))
  useAlertsStore.setState({ showError })

  useCurrentDeviceStore.setState({ device: undefined })
  hold('e')
  expect(main.sent.at(-1)).toEqual({ channel: 'hold-dictation-unavailable', args: ['e'] })
})

test('another language doesn’t cut off what is being said', async () => {
  await voice().loadVoiceModel('english')
  localStorage.setItem('VOICE_MODEL_URL', 'english')
  hold('i')
  await expect.poll(() => ears.created).toHaveLength(1)
  const [english] = ears.engines
  await voice().loadVoiceModel('italian')
  expect(english?.isTerminated).toBe(false)
  ears.lastWords = 'dear ada'
  main.emit('hold-dictation-stop', 'i')
  expect(await last('i')).toMatchObject({ text: 'dear ada' })
  expect(english?.isTerminated).toBe(true)
})

test('people are told when the recogniser breaks down while they speak, and the next dictation has another', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.setItem('VOICE_MODEL_URL', 'breaking-model')
  hold('g')
  await expect.poll(() => ears.created).toHaveLength(1)
  const { recognizerId } = ears.created[0] ?? {}
  ears.engines.at(-1)?.tell({ event: 'error', recognizerId, error: 'memory access out of bounds' })
  main.emit('hold-dictation-stop', 'g')
  expect(await last('g')).toMatchObject({ text: '', isFinal: true })
  expect(useAlertsStore.getState().error).toContain("couldn't be written down")
  hold('h')
  await expect.poll(() => ears.engines).toHaveLength(2)
  main.emit('hold-dictation-stop', 'h')
  await last('h')
})

test('what became of the text is shown for a moment', () => {
  vi.useFakeTimers()
  hold('f')
  const finish = (progress: Partial<HoldDictationProgress>) => {
    main.emit('hold-dictation-progress', { sessionId: 'f', phase: 'done', ...progress })
    return [voice().holdDictationPhase, voice().voiceResultText]
  }
  const timings = { speechSeconds: 5, words: 12, transcribeMs: 400, rewriteMs: 1260, latencyMs: 1840 }
  expect(finish({ sessionId: 'earlier', phase: 'typing' })).toEqual(['listening', ''])
  expect(finish({ phase: 'typing' })).toEqual(['typing', ''])
  useAlertsStore.setState({ error: null, warning: null })
  expect(finish({})).toEqual(['idle', ''])
  expect(useAlertsStore.getState().warning, 'Nobody wanted it any more').toBe(null)
  expect(finish({ text: '', timings: { ...timings, rewritten: false } })).toEqual(['idle', ''])
  expect(useAlertsStore.getState().warning).toContain('No words were heard')
  expect(finish({ text: 'Hello', timings: { ...timings, rewritten: false } })).toEqual([
    'done',
    '12 words in 1.8s',
  ])
  vi.advanceTimersByTime(3000)
  const rewritten = ['done', '12 words in 1.8s, AI 1.3s']
  expect(finish({ text: 'Hello', timings: { ...timings, rewritten: true } })).toEqual(rewritten)
  vi.advanceTimersByTime(3000)
  expect([voice().holdDictationPhase, voice().voiceResultText]).toEqual(rewritten)
  vi.advanceTimersByTime(1000)
  expect([voice().holdDictationPhase, voice().voiceResultText]).toEqual(['idle', ''])
  vi.useRealTimers()
  finish({ sessionId: 'earlier', text: '', isIncomplete: true })
  expect(useAlertsStore.getState().error).toContain('say it again')
})

test('the main process learns at once how dictations may be worked on', async () => {
  const capabilities = () =>
    main.sent.findLast(({ channel }) => channel === 'hold-dictation-capabilities')?.args[0]
  const genAISettings = { ...defaultGenAISettings, additionalTextGenerationPrompt: 'Be brief' }
  await act(async () => {
    useCurrentUserStore.setState({ currentUser: { ...sampleUser, firstName: 'Ada' } })
    useDeviceStore.setState({
      devices: [sampleDevice('computer', { isEnhancedDictation: true, genAISettings })],
    })
  })
  expect(capabilities()).toMatchObject({ whisper: true, userPreferences: 'Be brief', userName: 'Ada' })
  const disabled = { ...genAISettings, disableTextGeneration: true }
  await act(async () =>
    useDeviceStore.setState({ devices: [sampleDevice('computer', { genAISettings: disabled })] }),
  )
  expect(capabilities()).toMatchObject({ whisper: false, aiRewrite: false })
})
