import { EventEmitter } from 'node:events'
import { mkdtempSync, truncateSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { MediaDecoder, MediaTranscriber } from './index.ts'

type Handler = (request: Request) => Promise<Response>

let folder: string
let file: string
let windows: FakeWindow[]
let pageBytes: number
let serve: Handler
let isCancelled: (url: string) => boolean
/** What the page of the next window does, with a function that sends something to beside its address. */
let decode: (send: (action: string, body: BodyInit) => Promise<Response>, window: FakeWindow) => Promise<void>

class FakeWindow extends EventEmitter {
  readonly webContents = new EventEmitter()
  address = ''
  isDestroyed = false

  constructor() {
    super()
    windows.push(this)
  }
  async loadURL(address: string): Promise<void> {
    this.address = address
    const send = (action: string, body: BodyInit) =>
      serve(new Request(address + action, { method: 'POST', body }))
    void decode(send, this).then(() => this.emit('page-title-updated', {}, 'decoded'))
  }
  destroy(): void {
    this.isDestroyed = true
  }
}

const newDecoder = () => {
  const partition = {
    protocol: { handle: (_scheme: string, handler: Handler) => (serve = handler) },
    webRequest: {
      onBeforeRequest: (
        listener: (details: { url: string }, answer: (given: { cancel: boolean }) => void) => void,
      ) => {
        isCancelled = (url) => {
          let cancelled = false
          listener({ url }, ({ cancel }) => (cancelled = cancel))
          return cancelled
        }
      },
    },
  }
  return new MediaDecoder({
    BrowserWindow: FakeWindow,
    sessions: { fromPartition: () => partition },
    largestPageBytes: () => pageBytes,
  } as unknown as ConstructorParameters<typeof MediaDecoder>[0])
}

beforeEach(() => {
  windows = []
  pageBytes = 0
  folder = mkdtempSync(join(tmpdir(), 'norvanta-media-'))
  file = join(folder, 'talk.mp3')
  writeFileSync(file, 'sound')
})
afterEach(() => removeFolder(folder))

test('a page decodes the file, and reaches nothing else', async () => {
  const decoder = newDecoder()
  decode = async (send, { address }) => {
    expect(await (await serve(new Request(address))).text()).toContain('decodeAudioData')
    expect(await (await serve(new Request(`${address}source`))).text()).toBe('sound')
    expect((await serve(new Request('https://elsewhere.test/'))).status).toBe(404)
    expect([address, 'https://elsewhere.test/', 'http://localhost/'].map(isCancelled)).toEqual([
      false,
      true,
      true,
    ])
    await send('envelope/1', Float32Array.of(0.5))
    await send('envelope/0', Float32Array.of(0.25))
    await send('pcm', Float32Array.of(1, -1))
    await send('pcm', Float32Array.of(0.5))
    await send('meta', '{"sampleRate":2,"channelCount":2}')
  }
  const media = await decoder.decode(file)
  expect(media).toEqual({
    samples: Float32Array.of(1, -1, 0.5),
    sampleRate: 2,
    durationSeconds: 1.5,
    channelEnvelopes: [Float32Array.of(0.25), Float32Array.of(0.5)],
    envelopeFrameSeconds: 0.05,
  })
  expect(windows.map(({ isDestroyed }) => isDestroyed)).toEqual([true])
  expect((await serve(new Request(`${windows[0]?.address}source`))).status).toBe(404)
})

test.each([
  ['TOO_LONG 7260.2', 'too-long', 'The recording is 121 minutes long'],
  ['TOO_LONG 6600.4', 'too-long', 'The recording is 110 minutes long; with its number of channels'],
  ['EncodingError: Unable to decode audio data', 'unsupported', 'The file has no audio track'],
  ['TypeError: Failed to fetch', 'failed', 'TypeError: Failed to fetch'],
])('when the page says "%s" the file is %s', async (error, code, message) => {
  decode = async (send) => void (await send('error', error))
  const failure = expect.objectContaining({ code, message: expect.stringContaining(message) })
  await expect(newDecoder().decode(file)).rejects.toEqual(failure)
})

test('a window never outlasts its call', async () => {
  const decoder = newDecoder()
  const control = new AbortController()
  decode = () => new Promise(() => undefined)
  const stopped = expect(decoder.decode(file, control.signal)).rejects.toMatchObject({ code: 'aborted' })
  await expect.poll(() => windows.length).toBe(1)
  control.abort()
  await stopped
  await expect(decoder.decode(file, control.signal)).rejects.toMatchObject({ code: 'aborted' })

  decode = async (_send, { webContents }) => {
    webContents.emit('render-process-gone', {}, { reason: 'oom' })
  }
  await expect(decoder.decode(file)).rejects.toThrow('The decoder stopped (oom)')
  decode = () => new Promise(() => undefined)
  pageBytes = 8 * 1024 ** 3
  await expect(decoder.decode(file)).rejects.toThrow('more memory than it may take')
  await expect(decoder.decode(folder)).rejects.toThrow('not a file')
  truncateSync(file, 1024 ** 3 + 1)
  await expect(decoder.decode(file)).rejects.toMatchObject({ code: 'too-large' })
  expect(windows.map(({ isDestroyed }) => isDestroyed)).toEqual([true, true, true])
})

const RATE = 16_000
const SECONDS = 150

/** Somebody who talks for so long without a pause. */
const speech = () => new Float32Array(SECONDS * RATE).fill(0.1)

let whisper: Server
let languages: string[]
beforeEach(async () => {
  languages = []
  whisper = createServer(async (request, response) => {
    const chunks: Buffer[] = []
    for await (const chunk of request) chunks.push(chunk as Buffer)
    const form = Buffer.concat(chunks).toString('latin1')
    languages.push(/name="language"\r\n\r\n(\w+)/.exec(form)?.[1] ?? '')
    const text = `Sentence ${languages.length} has more than forty characters.`
    response.end(JSON.stringify({ text, language: 'german', segments: [{ start: 1, end: 2, text }] }))
  })
  await new Promise<void>((resolve) => whisper.listen(0, '127.0.0.1', resolve))
})
afterEach(() => {
  whisper.closeAllConnections()
  whisper.close()
})

const newTranscriber = () => {
  const { port } = whisper.address() as AddressInfo
  return new MediaTranscriber({
    decoder: { decode: async () => ({ samples: speech(), sampleRate: RATE, durationSeconds: SECONDS }) },
    transcriber: {
      askServer: (ask) => ask({ endpoint: { host: '127.0.0.1', port }, language: 'en', vocabulary: [] }),
    },
  })
}

test('a long recording is written down piece by piece, in the language that the first one tells', async () => {
  const progress: number[] = []
  const { language, segments } = await newTranscriber().transcribeMediaFile(file, {
    onProgress: ({ currentChunk, totalChunks }) => progress.push(currentChunk / totalChunks),
  })
  expect(languages).toEqual(['auto', 'de', 'de'])
  expect(progress).toEqual([0, 1 / 3, 2 / 3, 1])
  expect(language).toBe('german')
  expect(segments.map(({ start }) => Math.round(start))).toEqual([1, 51, 101])
})

test('a stop ends it between the pieces', async () => {
  const control = new AbortController()
  const stopped = newTranscriber().transcribeMediaFile(file, {
    language: 'English',
    signal: control.signal,
    onProgress: ({ currentChunk }) => currentChunk === 1 && control.abort(),
  })
  await expect(stopped).rejects.toMatchObject({ code: 'aborted' })
  expect(languages).toEqual(['en'])
})
