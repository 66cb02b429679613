import { beforeEach, expect, test, vi } from 'vitest'
import { DownloadCancelledError } from '#main/downloads'
import { FakeClock, fakeFork } from '#main/shell/testing'
import type { WhisperContext, WhisperMessage, WhisperRequest } from '#main/whisperWorker'
import { WhisperChannel } from './index.ts'

const context: WhisperContext = {
  endpoint: { host: '127.0.0.1', port: 1 },
  language: 'en',
  vocabulary: ['Norvanta'],
}
let clock: FakeClock
let forks: ReturnType<typeof fakeFork<WhisperRequest>>
let channel: WhisperChannel
/** What the panel hears, and what is typed or kept. */
let told: unknown[]
let isUsualLanguage: boolean
/** Starts the server; a test may make it fail or wait. */
let ensureServer: () => Promise<WhisperContext>

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  clock = new FakeClock()
  forks = fakeFork<WhisperRequest>()
  told = []
  isUsualLanguage = true
  ensureServer = async () => context
  const transcriber = {
    ensureServer: () => ensureServer(),
    reconnect: () => ensureServer(),
    resetLanguage: () => undefined,
    onContextChange: () => undefined,
    get isUsualLanguage() {
      return isUsualLanguage
    },
  }
  const send = (message: string, content: { status: string; text?: string; heard?: string }) => {
    if (content.status === 'download') return
    if (message === 'whisper-load-update') told.push(`Whisper: ${content.status}`)
    else if (content.status !== 'start') told.push(content.text ?? { heard: content.heard })
  }
  const keepLate = (text: string, saidAt: number) =>
    clock.now() - saidAt >= 30_000 && told.push(`kept ${text}`) > 0
  channel = new WhisperChannel({
    windows: { panelWindow: { isDestroyed: () => false, webContents: { send } } as never },
    transcriber,
    typing: {
      typeDictation: async (text, saidAt) => void (keepLate(text, saidAt) || told.push(`typed ${text}`)),
      keepLate,
      untilTyped: async () => undefined,
      interruptTyping: () => told.push('typing ends'),
    },
    cancelDownloads: () => undefined,
    fork: forks.fork,
    clock,
  })
})

const settle = () => new Promise(setImmediate)
const taken = () => told.splice(0)
/** The worker speaks. */
const tell = (message: WhisperMessage) => forks.latest().emit('message', message)
const workerIsReady = async () => {
  tell({ type: 'ready' })
  await settle()
  expect(forks.latest().received.at(-1)).toEqual({ type: 'initialize', ...context })
  tell({ type: 'load-update', update: { status: 'ready' } })
}
const begin = async () => {
  await channel.ensureInitialized()
  await workerIsReady()
  expect(taken()).toEqual(['Whisper: ready'])
}
const say = (heard: string, typeOutput = true) =>
  channel.transcribe({
    audio: new Float32Array(1),
    typeOutput,
    typeCommands: [],
    isDictationMode: true,
    heard,
  })
const asked = () =>
  forks.latest().received.flatMap((request) => (request.type === 'transcribe' ? request : []))
const answer = (text: string) => tell({ type: 'final', utteranceId: asked().at(-1)?.utteranceId ?? '', text })

test('texts are typed in the order in which they were said, also after the last word', async () => {
  await begin()
  say('one')
  say('two')
  say('three', false)
  expect(asked()).toHaveLength(1)
  answer('One.')
  channel.end()
  answer('Two.')
  expect(forks.latest().killed).toBe(0)
  answer('Three.')
  expect(taken()).toEqual(['One.', 'typed One.', 'Two.', 'typed Two.', 'Three.'])
  expect([forks.latest().killed, channel.status]).toEqual([1, 'terminated'])
  say('four')
  expect(taken()).toEqual([{ heard: 'four' }])
})

test('an interruption drops what was said', async () => {
  await begin()
  say('one')
  const { utteranceId = '' } = asked().at(-1) ?? {}
  say('two')
  channel.stopProcess(true)
  tell({ type: 'final', utteranceId, text: 'One.' })
  say('three')
  answer('Three.')
  expect(taken(), 'The panel hears of the end').toEqual(['typing ends', '', 'Three.', 'typed Three.'])
})

test('whoever begins again while the last words are written is heard in their own language', async () => {
  await begin()
  say('uno')
  channel.end()
  await channel.ensureInitialized()
  await settle()
  expect(forks.latest().received.at(-1)).toEqual({ type: 'change-context', ...context })
})

test('an utterance outlives a worker, but not two', async () => {
  await begin()
  say('one')
  for (const outcome of [[], [{ heard: 'one' }]]) {
    forks.latest().emit('exit', 139)
    expect(taken()).toEqual(outcome)
    await clock.pass(3000)
    await workerIsReady()
    expect(taken()).toEqual(['Whisper: ready'])
  }
  expect(asked()).toEqual([])
})

test('workers that never get ready are given up after the third', async () => {
  await channel.ensureInitialized()
  for (let restart = 1; restart <= 3; restart++) {
    tell({ type: 'ready' })
    forks.latest().emit('exit', 1)
    await clock.pass(3000)
  }
  forks.latest().emit('exit', 1)
  await clock.pass(60_000)
  expect([forks.processes.length, channel.status, taken()]).toEqual([4, 'error', ['Whisper: error']])
  await begin()
})

test('whoever has spoken doesn’t wait for a lost server for long', async () => {
  await begin()
  let answerServer = (_context: WhisperContext) => {}
  ensureServer = () => new Promise((resolve) => (answerServer = resolve))
  say('one')
  tell({ type: 'server-unavailable', message: 'ECONNRESET' })
  say('two')
  await clock.pass(9999)
  expect(taken()).toEqual([])
  await clock.pass(1)
  expect(taken()).toEqual(['Whisper: error', { heard: 'one' }, { heard: 'two' }])
  answerServer(context)
  await settle()
  expect([taken(), channel.status]).toEqual([['Whisper: ready'], 'ready'])

  ensureServer = () => Promise.reject(new Error('No build runs'))
  say('three')
  isUsualLanguage = false
  tell({ type: 'server-unavailable', message: 'ECONNRESET' })
  await settle()
  expect(taken(), 'The recogniser knows no other language').toEqual(['Whisper: error', { heard: '' }])
})

test('whoever begins again while a lost server comes back is written down', async () => {
  await begin()
  let answerServer = (_context: WhisperContext) => {}
  const server = new Promise<WhisperContext>((resolve) => (answerServer = resolve))
  ensureServer = () => server
  say('one')
  tell({ type: 'server-unavailable', message: 'ECONNRESET' })
  await clock.pass(10_000)
  channel.end()
  const isBack = channel.ensureInitialized()
  say('two')
  taken()
  answerServer(context)
  await isBack
  await workerIsReady()
  answer('Two.')
  expect(taken()).toEqual(['Whisper: ready', 'Two.', 'typed Two.'])
})

test('a text that comes late is kept', async () => {
  await begin()
  say('one')
  await clock.pass(30_000)
  answer('One.')
  say('two')
  await clock.pass(30_000)
  tell({ type: 'error', utteranceId: asked().at(-1)?.utteranceId ?? '', message: 'Timeout' })
  expect(taken()).toEqual(['One.', 'kept One.', 'kept two', 'two'])
})

test('somebody stops listening during the download, and begins again at once', async () => {
  let cancel = () => {}
  const start = new Promise<never>((_resolve, reject) => {
    cancel = () => reject(new DownloadCancelledError('model'))
  })
  ensureServer = () => start
  const first = channel.ensureInitialized()
  channel.end()
  const second = channel.ensureInitialized()
  ensureServer = async () => context
  cancel()
  await Promise.all([first, second])
  await workerIsReady()
  expect([forks.processes.length, taken()]).toEqual([1, ['Whisper: ready']])
})
