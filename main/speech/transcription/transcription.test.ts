import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DownloadCancelledError } from '#main/downloads'
import type { WhisperContext } from '#main/whisperWorker'
import type { WhisperModelId } from '#shared/speech'
import type {
  RunningWhisperServer,
  WhisperAssetManager,
  WhisperAssetProgress,
  WhisperServerRequest,
} from '../whisper/index.ts'
import { DictationModels, SpeechTranscriber } from './index.ts'

let http: Server
/** What the server hears in each utterance; null ends the connection. */
let answers: (string | null)[]
let isRunning: boolean
let started: WhisperServerRequest[]
/** What the windows are told. */
let told: { readonly status: string; readonly progress?: number }[]
let transcriber: SpeechTranscriber

const anyWindow = {
  isDestroyed: () => false,
  webContents: { send: (_channel: string, content: (typeof told)[number]) => told.push(content) },
} as never

const ensureSharedWhisperServer = async (
  request: WhisperServerRequest = {},
): Promise<RunningWhisperServer> => {
  started.push(request)
  await new Promise(setImmediate)
  isRunning = true
  const modelId =
    request.modelChoice === 'auto' ? 'whisper-base-q5_1' : (request.modelChoice as WhisperModelId)
  return {
    modelId,
    modelPath: 'model.bin',
    endpoint: { host: '127.0.0.1', port: (http.address() as AddressInfo).port },
    backendInfo: { flavorId: 'win-cpu-x64', accelerator: 'cpu', cpuFallback: true, modelId },
    threads: 2,
  }
}

beforeEach(async () => {
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  answers = []
  isRunning = false
  started = []
  told = []
  http = createServer((request, response) => {
    request.resume().on('end', () => {
      const text = answers.shift()
      if (typeof text === 'string') response.end(JSON.stringify({ text }))
      else response.destroy()
    })
  })
  await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve))
  transcriber = new SpeechTranscriber({
    windows: { panelWindow: anyWindow },
    locales: { getLocalePreferences: () => ({ defaultLocale: 'en', defaultVoiceLocale: 'en-gb' }) },
    manager: {
      get isRunning() {
        return isRunning
      },
      takeLastCrashInfo: () => null,
    },
    server: { ensureSharedWhisperServer },
    settings: { dictationModel: 'auto', dictationVocabulary: '' },
  })
})
afterEach(() => {
  http.closeAllConnections()
  http.close()
})

const speech = new Float32Array(4800)

test('held speech is written down, also when the server is lost once', async () => {
  expect(await transcriber.transcribeDictation(speech.subarray(1)), 'a click').toBe('')
  expect(started).toEqual([])
  answers = [' Um, hello.', ' (music)']
  const texts = [transcriber.transcribeDictation(speech), transcriber.transcribeDictation(speech)]
  expect((await Promise.all(texts)).sort()).toEqual(['', 'Hello.'])
  expect(started).toHaveLength(1)

  answers = [null, ' Again.', null, null]
  expect(await transcriber.transcribeDictation(speech)).toBe('Again.')
  await expect(transcriber.transcribeDictation(speech)).rejects.toThrow()
})

test('whoever writes live hears of another language and of new words', async () => {
  const contexts: WhisperContext[] = []
  transcriber.onContextChange = (context) => contexts.push(context)
  expect(transcriber.changeLanguage({ kind: 'set', language: 'it' }).changed).toBe(true)
  expect([transcriber.isUsualLanguage, contexts]).toEqual([false, []])
  await transcriber.ensureServer()
  expect(started).toMatchObject([{ languageCode: 'it' }])
  transcriber.setVocabulary('Zenity')
  transcriber.setVocabulary('Zenity')
  transcriber.changeLanguage({ kind: 'toggle' })
  expect(contexts.map(({ language, vocabulary }) => [language, vocabulary.length])).toEqual([
    ['it', 2],
    ['en', 2],
  ])
})

test('people see one bar for download and unpacking', async () => {
  const steps: WhisperAssetProgress[] = [
    { status: 'download' },
    { status: 'progress', progress: 50 },
    { status: 'extracting', progress: 0 },
    { status: 'ready' },
  ]
  await transcriber.ensureServer()
  started[0]?.onProgress?.({ status: 'ready' })
  expect(told, 'the model was here').toEqual([])
  for (const step of steps) started[0]?.onProgress?.(step)
  expect(told.map(({ progress }) => progress)).toEqual([0, 47.5, 95])
})

/** A computer that can run all but the largest model, and has the usual one. */
const modelsFor = (ensureModel: WhisperAssetManager['ensureModel']) => {
  const downloaded = new Set<WhisperModelId>(['whisper-base-q5_1'])
  return new DictationModels({
    windows: { mainWindow: anyWindow },
    transcriber,
    server: {
      resolveDictationModelTiers: async () => ({
        defaultId: 'whisper-base-q5_1',
        maxId: 'whisper-small-q5_1',
      }),
    },
    assets: {
      isModelDownloaded: (id) => downloaded.has(id),
      ensureModel: async (id, onProgress) => {
        const file = await ensureModel(id, onProgress)
        downloaded.add(id)
        return file
      },
      cancelModelDownload: () => undefined,
      cancelModelDownloads: () => undefined,
    },
  })
}

test('a chosen model takes over once it is here', async () => {
  let arrive = (_file: string) => {}
  const models = modelsFor((_id, onProgress) => {
    onProgress?.({ status: 'progress', progress: 50 })
    return new Promise((resolve) => {
      arrive = resolve
    })
  })
  const { models: choices } = await models.getDictationModelChoices()
  expect(choices.map(({ sizeMb, downloaded }) => [sizeMb, downloaded])).toEqual([
    [31, false],
    [57, true],
    [182, false],
  ])
  await transcriber.ensureServer()
  models.setDictationModel('whisper-small-q5_1')
  await expect
    .poll(() => told)
    .toEqual([{ modelId: 'whisper-small-q5_1', status: 'progress', progress: 47.5 }])
  expect(transcriber.activeModelId).toBe('whisper-base-q5_1')
  arrive('small.bin')
  await expect.poll(() => transcriber.activeModelId).toBe('whisper-small-q5_1')
  expect(told.at(-1)).toMatchObject({ status: 'ready', progress: 100 })
  models.setDictationModel('')
  await expect.poll(() => transcriber.activeModelId).toBe('whisper-base-q5_1')
})

test('a model that is chosen while the server starts takes over, too', async () => {
  const models = modelsFor(async () => 'small.bin')
  const starting = transcriber.ensureServer()
  models.setDictationModel('whisper-small-q5_1')
  await starting
  await expect.poll(() => transcriber.activeModelId).toBe('whisper-small-q5_1')
})

test.each([
  ['cancelled', new DownloadCancelledError('model')],
  ['error', new Error('No room')],
])('a download that ends with "%s" changes nothing', async (status, failure) => {
  await transcriber.ensureServer()
  const models = modelsFor(() => Promise.reject(failure))
  models.setDictationModel('whisper-small-q5_1')
  await expect.poll(() => told.at(-1)?.status).toBe(status)
  expect([started.length, transcriber.activeModelId]).toEqual([1, 'whisper-base-q5_1'])
})
