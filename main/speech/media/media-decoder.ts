import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { Readable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import type { BrowserWindow, BrowserWindowConstructorOptions, Session } from 'electron'
import { createLogger } from '#main/node'
import { type Clock, createUUID, messageOf, systemClock } from '#shared/lib'
import { DECODED, decoderPage, ENVELOPE_FRAME_SECONDS, MAX_MEDIA_DURATION_SECONDS } from './decoder-page.ts'
import { MediaDecodeError, transcriptionCancelled } from './media-decode-error.ts'

const logger = createLogger('[MediaDecoder]:')

const MEGABYTE = 1024 * 1024
const MAX_MEDIA_FILE_BYTES = 1024 * MEGABYTE
const DECODE_LIMIT_MS = 600_000
const MEMORY_LOOK_INTERVAL_MS = 1000
/** An hour and a half takes somewhat less. A file of one megabyte may play for days, whatever it says of itself. */
const MAX_PAGE_BYTES = 4500 * MEGABYTE
/** Kept nowhere, and apart from all that people browse. */
const PARTITION = 'norvanta-media-decode'
/** Nobody else can have this address: its ending is reserved for such as this. */
const ORIGIN = 'https://decoder.norvanta.invalid'

export interface DecodedMedia {
  /** One channel, from -1 to 1. */
  readonly samples: Float32Array
  readonly sampleRate: number
  readonly durationSeconds: number
  /** The loudness of the first two channels, frame by frame, if there are several. */
  readonly channelEnvelopes?: readonly [Float32Array, Float32Array]
  readonly envelopeFrameSeconds?: number
}

/** What has arrived from the page that decodes a file. */
interface Job {
  readonly filePath: string
  readonly pieces: Uint8Array[]
  readonly envelopes: Map<number, Uint8Array>
  format?: { readonly sampleRate: number; readonly channelCount: number }
  error?: string
}

interface DecoderParts {
  readonly BrowserWindow: new (options: BrowserWindowConstructorOptions) => BrowserWindow
  readonly sessions: { fromPartition(partition: string): Session }
  /** What the largest page of the application takes of the computer's memory. No other takes as much as this one. */
  readonly largestPageBytes: () => number
  readonly clock?: Clock
}

/** Joins the pieces, one at a time: hours of sound in one go would hold up everything else. */
const floatsOf = async (pieces: Uint8Array[]): Promise<Float32Array> => {
  const bytes = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0))
  let end = 0
  // Two hours are half a gigabyte, which nobody needs twice.
  for (let piece = pieces.shift(); piece; piece = pieces.shift()) {
    bytes.set(piece, end)
    end += piece.length
    await setImmediate()
  }
  return new Float32Array(bytes.buffer, 0, Math.floor(end / Float32Array.BYTES_PER_ELEMENT))
}

const explain = (error: string): MediaDecodeError => {
  const [, seconds] = /TOO_LONG ([\d.]+)/.exec(error) ?? []
  if (seconds) {
    const minutes = Math.round(Number(seconds) / 60)
    const reason =
      Number(seconds) > MAX_MEDIA_DURATION_SECONDS
        ? 'on-device transcription handles up to 120 minutes.'
        : 'with its number of channels that is too much for on-device transcription. Shorter parts of it can be transcribed.'
    return new MediaDecodeError('too-long', `The recording is ${minutes} minutes long; ${reason}`)
  }
  return /EncodingError|Unable to decode/i.test(error)
    ? new MediaDecodeError(
        'unsupported',
        'The file has no audio track, or its audio uses a format that cannot be decoded on this device.',
      )
    : new MediaDecodeError('failed', error)
}

/** Turns audio and video files into sound that can be written down, each in a hidden page of its own. */
export class MediaDecoder {
  readonly #parts: DecoderParts
  readonly #jobs = new Map<string, Job>()
  #isServed = false

  constructor(parts: DecoderParts) {
    this.#parts = parts
  }

  async decode(filePath: string, signal?: AbortSignal): Promise<DecodedMedia> {
    const status = await stat(filePath)
    // Reading a device or a pipe may never end.
    if (!status.isFile()) throw new MediaDecodeError('failed', 'This is not a file')
    const { size } = status
    if (size > MAX_MEDIA_FILE_BYTES) {
      const message = `The file is ${Math.round(size / MEGABYTE)} MB; on-device transcription handles files up to 1024 MB.`
      throw new MediaDecodeError('too-large', message)
    }
    if (signal?.aborted) throw transcriptionCancelled()
    this.#serve()
    const began = performance.now()
    const id = createUUID()
    const job: Job = { filePath, pieces: [], envelopes: new Map() }
    this.#jobs.set(id, job)
    try {
      await this.#show(`${ORIGIN}/${id}/`, signal)
    } finally {
      this.#jobs.delete(id)
    }
    if (job.error !== undefined) throw explain(job.error)
    if (!job.format) throw new MediaDecodeError('failed', 'The decoder finished without producing audio')

    const { sampleRate, channelCount } = job.format
    const samples = await floatsOf(job.pieces)
    const durationSeconds = samples.length / sampleRate
    const took = Math.round(performance.now() - began)
    logger.info(`decoded ${durationSeconds.toFixed(1)}s (${channelCount} ch) in ${took} ms`)
    const [first, second] = [job.envelopes.get(0), job.envelopes.get(1)]
    return {
      samples,
      sampleRate,
      durationSeconds,
      ...(first &&
        second && {
          channelEnvelopes: [await floatsOf([first]), await floatsOf([second])],
          envelopeFrameSeconds: ENVELOPE_FRAME_SECONDS,
        }),
    }
  }

  /** Settles when the page has sent everything; its window is gone then, whatever happened. */
  async #show(address: string, signal: AbortSignal | undefined): Promise<void> {
    const { BrowserWindow, largestPageBytes, clock = systemClock } = this.#parts
    const window = new BrowserWindow({
      show: false,
      width: 200,
      height: 200,
      skipTaskbar: true,
      focusable: false,
      webPreferences: {
        partition: PARTITION,
        sandbox: true,
        contextIsolation: true,
        nodeIntegration: false,
        backgroundThrottling: false,
      },
    })
    let stopTimer = () => {}
    let stopWatching = () => {}
    let abort = () => {}
    try {
      await new Promise<void>((resolve, reject) => {
        const fail = (message: string) => reject(new MediaDecodeError('failed', message))
        stopTimer = clock.after(DECODE_LIMIT_MS, () => fail('Decoding the file timed out'))
        const watchMemory = () => {
          if (largestPageBytes() > MAX_PAGE_BYTES)
            fail('Decoding the file needs more memory than it may take; the file may be too long.')
          else stopWatching = clock.after(MEMORY_LOOK_INTERVAL_MS, watchMemory)
        }
        watchMemory()
        abort = () => reject(transcriptionCancelled())
        signal?.addEventListener('abort', abort, { once: true })
        window.on('page-title-updated', (_event, title) => {
          if (title === DECODED) resolve()
        })
        window.webContents.on('render-process-gone', (_event, { reason }) =>
          fail(`The decoder stopped (${reason}); the file may be too long.`),
        )
        window.loadURL(address).catch((error: Error) => fail(`Could not start the decoder: ${error.message}`))
      })
    } finally {
      stopTimer()
      stopWatching()
      signal?.removeEventListener('abort', abort)
      window.destroy()
    }
  }

  /** The pages reach nothing but this process, and each only its own file. */
  #serve(): void {
    if (this.#isServed) return
    this.#isServed = true
    const { webRequest, protocol } = this.#parts.sessions.fromPartition(PARTITION)
    webRequest.onBeforeRequest(({ url }, answer) =>
      answer({ cancel: !url.replace(/^blob:/, '').startsWith(`${ORIGIN}/`) }),
    )
    protocol.handle('https', (request) => this.#answer(request))
  }

  async #answer(request: Request): Promise<Response> {
    const { origin, pathname } = new URL(request.url)
    const [, id = '', action = '', index] = pathname.split('/')
    const job = this.#jobs.get(id)
    if (!job || origin !== ORIGIN) return new Response(null, { status: 404 })
    if (!action) return new Response(decoderPage, { headers: { 'content-type': 'text/html' } })
    if (action === 'source')
      return new Response(Readable.toWeb(createReadStream(job.filePath)) as ReadableStream<Uint8Array>)
    const take = takers[action]
    if (!take) return new Response(null, { status: 404 })
    try {
      take(job, new Uint8Array(await request.arrayBuffer()), Number(index))
      return new Response(null, { status: 204 })
    } catch (error) {
      job.error = messageOf(error)
      return new Response(null, { status: 500 })
    }
  }
}

const textOf = (body: Uint8Array): string => new TextDecoder().decode(body)

/** What the page sends, by the end of the address. */
const takers: Readonly<Record<string, (job: Job, body: Uint8Array, index: number) => void>> = {
  pcm: (job, body) => void job.pieces.push(body),
  envelope: (job, body, channel) => void job.envelopes.set(channel, body),
  meta: (job, body) => {
    job.format = JSON.parse(textOf(body))
  },
  error: (job, body) => {
    job.error = textOf(body)
  },
}
