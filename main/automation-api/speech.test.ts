import type { WebContents } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PanelWindow } from '#main/shell/ipc'
import { sendFromPage } from '#main/shell/testing'
import type { AudioInputsAnswer, AudioInputsRequest, PanelSpeechState } from '#shared/automation'
import { publish } from '#shared/events/main'
import { forgetSubscriptions } from '#shared/events/testing'
import { ask, endApi, prepareApi, transcribeSamples, windows } from './testing.ts'

const quiet: PanelSpeechState = {
  isOn: false,
  listening: false,
  dictationMode: false,
  paused: false,
  whisperEnabled: true,
  selectedInputDeviceId: null,
}
const desk = { deviceId: 'desk', label: 'Desk', groupId: 'g', isDefault: false, selected: true }

/** What the panel was told. */
let told: string[]
let panel: PanelSpeechState
let answerInputs: (request: AudioInputsRequest) => Omit<AudioInputsAnswer, 'requestId'>
let contents: WebContents

const report = (change: Partial<PanelSpeechState>) => {
  panel = { ...panel, ...change }
  sendFromPage('automation-speech-state', [panel], undefined, contents)
}

/** A panel that does as it is told. */
const openPanel = () => {
  const send = (channel: string, payload?: AudioInputsRequest) => {
    told.push(channel === 'automation-speech-mode-changed' ? JSON.stringify(payload) : channel)
    if (channel === 'norvanta-resume-voice-controls') report({ isOn: true, listening: true, paused: false })
    if (channel === 'norvanta-pause-voice-controls') report({ listening: false, paused: true })
    if (channel === 'automation-speech-off') report({ isOn: false, listening: false })
    if (channel === 'norvanta-start-dictation') report({ dictationMode: true })
    if (channel === 'norvanta-stop-dictation') report({ dictationMode: false })
    if (channel === 'automation-audio-inputs' && payload) {
      const answer = { requestId: payload.requestId, ...answerInputs(payload) }
      sendFromPage('automation-audio-inputs-listed', [answer], undefined, contents)
    }
  }
  contents = { send } as unknown as WebContents
  windows.panelWindow = { isDestroyed: () => false, webContents: contents } as PanelWindow
  report({})
}

beforeEach(async () => {
  told = []
  panel = quiet
  answerInputs = () => ({ selectedDeviceId: 'desk', devices: [desk] })
  transcribeSamples.mockReset()
  await prepareApi()
})
afterEach(async () => {
  await endApi()
  forgetSubscriptions()
})

const answerOf = async (...request: Parameters<typeof ask>) => {
  const response = await ask(...request)
  return [response.status, await response.json()]
}
const errorOf = async (...request: Parameters<typeof ask>) => {
  const [status, { error }] = await answerOf(...request)
  return [status, error.message]
}

/** Reads the events of a stream as they come. */
const follow = async (query: string) => {
  const leaving = new AbortController()
  const response = await ask('GET', `/v1/speech/stream${query}`, undefined, { signal: leaving.signal })
  const events: Record<string, unknown>[] = []
  const read = async () => {
    for await (const chunk of response.body?.pipeThrough(new TextDecoderStream()) ?? [])
      for (const [, data = ''] of chunk.matchAll(/^data: (.*)$/gm)) events.push(JSON.parse(data))
  }
  read().catch(() => {})
  await vi.waitUntil(() => events.length > 0)
  return { events, leave: () => leaving.abort() }
}

test('without the panel nobody listens', async () => {
  expect(await answerOf('GET', '/v1/speech/status')).toEqual([
    200,
    {
      listening: false,
      dictationMode: false,
      paused: false,
      captureOnly: false,
      panelOpen: false,
      whisper: { enabled: false, status: 'ready' },
      voiceLocale: 'de-DE',
      selectedInputDeviceId: 'desk',
    },
  ])
  const closed = [409, 'Open the Norvanta panel to use speech recognition']
  expect(await errorOf('POST', '/v1/speech/start')).toEqual(closed)
  expect(await errorOf('GET', '/v1/speech/stream?start=commands')).toEqual(closed)
  expect(await errorOf('GET', '/v1/audio/inputs')).toEqual(closed)
  expect((await ask('POST', '/v1/speech/stop')).status).toBe(200)
})

test('a program has the panel listen, and nothing typed meanwhile', async () => {
  openPanel()
  const wish = { mode: 'dictation', actions: 'suppress' }
  const listening = { listening: true, dictationMode: true, captureOnly: true, panelOpen: true }
  expect(await answerOf('POST', '/v1/speech/start', wish)).toMatchObject([200, listening])
  expect(told).toEqual([
    '{"isFollowed":true,"captureOnly":true}',
    'norvanta-resume-voice-controls',
    'norvanta-start-dictation',
  ])
  sendFromPage('automation-speech-taken-back', [], undefined, contents)
  const taken = { listening: true, captureOnly: false }
  expect(await answerOf('GET', '/v1/speech/status')).toMatchObject([200, taken])
  const over = { listening: false, dictationMode: false, captureOnly: false }
  expect(await answerOf('POST', '/v1/speech/stop')).toMatchObject([200, over])
})

test('a stream tells what is heard, and the panel stops listening when the last one has gone', async () => {
  openPanel()
  const hear = (text: string, sender = contents) =>
    sendFromPage('automation-speech-heard', [{ type: 'final', source: 'voice', text }], undefined, sender)
  const all = await follow('?start=commands')
  const commands = await follow('?start=commands&types=command')
  publish('commandRan', { command: 'click', output: 'Click' })
  hear('from elsewhere', {} as WebContents)
  hear(' click ')
  publish('commandRan', { command: 'click', output: 'Click' })
  await vi.waitUntil(() => commands.events.length === 2)
  const command = { type: 'command', command: { name: 'click', output: 'Click' } }
  expect(commands.events).toMatchObject([{ type: 'status', status: { listening: true } }, command])
  await vi.waitUntil(() => all.events.length === 3)
  expect(all.events).toMatchObject([{ type: 'status' }, { text: 'click', isFinal: true }, command])
  all.leave()
  commands.leave()
  await vi.waitUntil(() => !panel.listening)
  expect(told.filter((name) => name === 'automation-speech-off')).toHaveLength(1)
})

test.each<[string, Partial<PanelSpeechState>]>([
  ['off', {}],
  ['paused', { isOn: true, paused: true }],
  ['on for commands', { isOn: true, listening: true }],
  ['on for dictation', { isOn: true, listening: true, dictationMode: true }],
])('a microphone that was %s is so again when the program has gone', async (_how, state) => {
  openPanel()
  report(state)
  const before = panel
  const { leave } = await follow(`?start=${state.dictationMode ? 'commands' : 'dictation'}&actions=suppress`)
  expect(panel).not.toEqual(before)
  leave()
  await vi.waitFor(() => expect(panel).toEqual(before))
  expect(told).toContain('{"isFollowed":true,"captureOnly":false}')
})

test('whoever has taken their voice back keeps it when the program goes', async () => {
  openPanel()
  const { leave, events } = await follow('?start=dictation&actions=suppress')
  sendFromPage('automation-speech-taken-back', [], undefined, contents)
  await vi.waitUntil(() => events.length === 2)
  leave()
  const another = await follow('')
  another.leave()
  expect([panel.listening, told.includes('norvanta-pause-voice-controls')]).toEqual([true, false])
})

test('a program lists the microphones, and chooses one', async () => {
  openPanel()
  expect(await answerOf('GET', '/v1/audio/inputs')).toEqual([200, { object: 'list', data: [desk] }])
  const chosen = { deviceId: 'desk', device: desk }
  expect(await answerOf('PUT', '/v1/audio/input', { deviceId: 'desk' })).toEqual([200, chosen])
  answerInputs = () => ({ selectedDeviceId: null, devices: [], error: 'not_found' })
  expect(await errorOf('PUT', '/v1/audio/input', { deviceId: 'lamp' })).toEqual([
    404,
    'No microphone with deviceId "lamp" is connected',
  ])
})

const recording = (...samples: number[]) => {
  const file = Buffer.alloc(44 + samples.length * 2)
  file.write('RIFF\0\0\0\0WAVEfmt ', 'latin1')
  file.writeUInt32LE(16, 16)
  file.writeUInt32LE(0x1_00_01, 20)
  file.writeUInt32LE(16_000, 24)
  file.writeUInt32LE(0x10_00_02, 32)
  file.write('data', 36)
  for (const [index, sample] of samples.entries()) file.writeInt16LE(sample, 44 + index * 2)
  return new Blob([file])
}
const asWav = { headers: { 'content-type': 'audio/wav; codecs=1' } }

test('a recording comes back as text', async () => {
  const segments = [
    { start: 0, end: 1, text: ' Guten' },
    { start: 1, end: 2, text: ' Tag ' },
  ]
  transcribeSamples.mockResolvedValueOnce({ segments, language: 'de' })
  const [status, { text, language }] = await answerOf('POST', '/v1/speech/transcribe', recording(9), asWav)
  expect([status, text, language]).toEqual([200, 'Guten Tag', 'de'])
  expect(transcribeSamples.mock.calls).toEqual([[Float32Array.of(9 / 32_768), 16_000, { language: 'de' }]])
  transcribeSamples.mockRejectedValueOnce(new Error('Away'))
  const failed = await errorOf('POST', '/v1/speech/transcribe?language=fr', recording(9), asWav)
  expect(failed).toEqual([503, 'Transcription failed: Away'])
  const empty = await answerOf('POST', '/v1/speech/transcribe', recording(), asWav)
  expect(empty).toEqual([200, { text: '', segments: [], durationMs: 0, language: 'de' }])
  expect(transcribeSamples).toHaveBeenCalledTimes(2)
})

test.each<[string, string, unknown, number, string]>([
  ['GET', '/v1/speech/', undefined, 404, 'No speech or audio route at /v1/speech/'],
  ['GET', '/v1/speech/start', undefined, 405, 'Use POST for this route'],
  ['POST', '/v1/speech/start', [], 400, 'Request body must be a JSON object'],
  ['POST', '/v1/speech/start', { mode: 'x' }, 400, '`mode` must be one of: commands, dictation'],
  ['GET', '/v1/speech/stream?types=x', undefined, 400, 'partial, final, dictation, command, status'],
  ['PUT', '/v1/audio/input', {}, 400, '`deviceId` must be a device id string, or null for the default'],
  ['POST', '/v1/speech/transcribe', 'x', 415, 'Send the audio as a WAV file (content-type: audio/wav)'],
])('%s %s with %j: %i', async (method, path, body, status, message) => {
  expect(await errorOf(method, path, body)).toEqual([status, expect.stringContaining(message)])
})

test('a file that is no recording is refused by its reason', async () => {
  const transcribe = (body: unknown) => errorOf('POST', '/v1/speech/transcribe', body, asWav)
  expect(await transcribe('x')).toEqual([415, 'Body is not a WAV (RIFF/WAVE) file'])
  expect(await transcribe(recording().slice(0, 36))).toEqual([400, 'WAV file has no data chunk'])
})
