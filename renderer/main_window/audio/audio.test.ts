// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isAudioVideoFile, processAudioSource } from './index.ts'

/** Decodes every byte into a sample, as one of two channels. */
const close = vi.fn()
class FakeAudioContext {
  close = close
  async decodeAudioData(bytes: ArrayBuffer) {
    if (bytes.byteLength === 0) throw new Error('Unable to decode audio data')
    const channels = [Float32Array.from(new Uint8Array(bytes)), new Float32Array(bytes.byteLength)]
    return { sampleRate: 48_000, getChannelData: (channel: number) => channels[channel] }
  }
}

beforeEach(() => {
  vi.stubGlobal('AudioContext', FakeAudioContext)
})
afterEach(() => {
  vi.unstubAllGlobals()
  close.mockClear()
})

test('a file and an address give the samples of their first channel', async () => {
  const bytes = Uint8Array.of(0, 1, 2, 3, 4, 5)
  vi.stubGlobal('fetch', async () => new Response(bytes))
  expect(await processAudioSource(new File([bytes], 'a.wav'))).toEqual(Float32Array.of(0, 3))
  expect(await processAudioSource('https://a.test/a.wav')).toEqual(Float32Array.of(0, 3))
  expect(close).toHaveBeenCalledTimes(2)
})

test('what cannot be had or understood fails with its reason, and holds no audio device', async () => {
  vi.stubGlobal('fetch', async () => new Response(null, { status: 404, statusText: 'Not Found' }))
  await expect(processAudioSource('blob:a')).rejects.toThrow('Failed to fetch blob: Not Found')
  await expect(processAudioSource('https://a.test')).rejects.toThrow(
    'Failed to fetch audio from URL: Not Found',
  )
  await expect(processAudioSource(7 as never)).rejects.toThrow(
    'Invalid audio source. Must be File or string URL.',
  )
  await expect(processAudioSource(new File([], 'a.wav'))).rejects.toThrow('Unable to decode audio data')
  expect(close).toHaveBeenCalledTimes(1)
})

test.each([
  ['talk', 'audio/mpeg', true],
  ['talk.MOV', '', true],
  ['talk.txt', 'text/plain', false],
  ['mp3', '', false],
])('whether something can be heard in %s of type "%s": %s', (name, type, isHeard) => {
  expect(isAudioVideoFile({ name, type })).toBe(isHeard)
})
