import { createWriteStream } from 'node:fs'
import { mkdir, statfs } from 'node:fs/promises'
import { dirname } from 'node:path'
import { finished } from 'node:stream/promises'
import { setTimeout as wait } from 'node:timers/promises'
import { createLogger, type OutsideAnswer } from '#main/node'
import {
  type DownloadProgress,
  hasEnoughSpaceForDownload,
  MODEL_DOWNLOAD_SPACE_HEADROOM,
} from '#shared/models'
import type { HttpClient } from './http-client.ts'
import type { PartialFile } from './partial-file.ts'
import { type Patience, usualPatience } from './patience.ts'
import { SpaceError } from './space-error.ts'

const REPORT_INTERVAL_MS = 1000
const WRITE_BUFFER_BYTES = 4 * 1024 * 1024

const logger = createLogger('[downloadWorker]:')

export type Report = (progress: DownloadProgress) => void

/** What every download of this process shares. */
export interface TransferTools {
  readonly client: HttpClient
  /** How a download deals with failures; each has its own. */
  readonly newPatience?: () => Patience
}

export interface Transfer {
  readonly url: URL
  readonly file: PartialFile
  readonly maxBytes?: number | undefined
  readonly report: Report
  readonly signal: AbortSignal
}

/** A file is larger than whoever wanted it would have. */
export class OversizedFileError extends Error {}

/** Fetches a file, and goes on where it was when the line breaks. Fails when that happens too often. */
export const transfer = async (tools: TransferTools, what: Transfer): Promise<void> => {
  const { signal, report, file } = what
  const afterFailure = (tools.newPatience ?? usualPatience)()
  await mkdir(dirname(file.path), { recursive: true })
  for (;;) {
    signal.throwIfAborted()
    try {
      return await tryOnce(tools.client, what)
    } catch (error) {
      signal.throwIfAborted()
      if (error instanceof OversizedFileError) {
        await file.delete()
        throw error
      }
      const { message } = error as Error
      const { attempt, attempts, delayMs } = afterFailure(error as Error)
      if (attempt === attempts)
        throw new Error(`Download failed after ${attempts} attempts: ${message}`, { cause: error })
      logger.warn(`Download attempt ${attempt} failed, retrying in ${delayMs}ms: ${message}`)
      report({ status: 'retrying', attempt, attempts, delayMs })
      await wait(delayMs, undefined, { signal })
    }
  }
}

const tryOnce = async (
  client: HttpClient,
  { url, file, maxBytes = Number.POSITIVE_INFINITY, report, signal }: Transfer,
): Promise<void> => {
  const { answer, from } = await openAnswer(client, { url, file, signal })
  const length = Number(answer.headers['content-length'] ?? 0)
  const total = length > 0 ? from + length : null
  let received = from
  const count = (bytes: number) => {
    meter.count(bytes)
    received += bytes
    if (received > maxBytes) answer.destroy(new OversizedFileError(`More than ${maxBytes} bytes`))
  }
  if (from === 0) await checkSpace(file, total, answer)

  const meter = new Meter(from, total, report)
  const endWatch = client.watch(
    () => received,
    (error) => answer.destroy(error),
  )
  try {
    await append(answer, file.path, from === 0, count)
  } catch (error) {
    throw (error as NodeJS.ErrnoException).code === 'ENOSPC' ? await spaceErrorFor(file, total) : error
  } finally {
    endWatch()
  }

  const size = await file.size()
  if (total === null || size === total) return
  logger.error(`Size mismatch - expected ${total}, got ${size}`)
  throw new Error(`Download incomplete: expected ${total} bytes, got ${size} bytes`)
}

/** Writes what comes. All that has come is in the file when this settles, also when the line broke. */
const append = async (
  answer: OutsideAnswer,
  path: string,
  isNew: boolean,
  onData: (bytes: number) => void,
): Promise<void> => {
  const output = createWriteStream(path, {
    flags: isNew ? 'w' : 'a',
    highWaterMark: WRITE_BUFFER_BYTES,
    // Otherwise a power cut could leave a file under its final name that is only partly there.
    flush: true,
  })
  const written = finished(output)
  // Looked at in the end; until then a failure must not count as one that nobody handles.
  written.catch(() => undefined)
  // Events, as an iterator drops what it holds when the line breaks.
  answer.on('data', (data: Buffer) => {
    onData(data.length)
    if (output.write(data)) return
    answer.pause()
    output.once('drain', () => answer.resume())
  })
  const received = finished(answer)
  received.catch(() => undefined)
  try {
    await Promise.race([received, written])
  } finally {
    answer.destroy()
    output.end()
    await written
  }
}

/** Asks for the rest of the file if its beginning is here, and for all of it if that is of no use. */
const openAnswer = async (
  client: HttpClient,
  { url, file, signal }: Pick<Transfer, 'url' | 'file' | 'signal'>,
): Promise<{ readonly answer: OutsideAnswer; readonly from: number }> => {
  const resume = await file.resumeHeaders(url)
  let answer = await client.get(url, resume ?? {}, signal)
  if (answer.statusCode === 206 && (await file.isContinuedBy(answer.headers)))
    return { answer, from: await file.size() }
  // The beginning is as long as the file or longer, or the rest belongs to another version.
  if (resume && (answer.statusCode === 416 || answer.statusCode === 206)) {
    answer.destroy()
    await file.delete()
    answer = await client.get(url, {}, signal)
  }
  if (answer.statusCode !== 200) {
    answer.destroy()
    throw new Error(`HTTP ${answer.statusCode ?? 0}`)
  }
  await file.begin(url, answer.headers)
  return { answer, from: 0 }
}

const freeBytes = async (file: PartialFile): Promise<number | null> => {
  try {
    const { bsize, bavail } = await statfs(dirname(file.path))
    return bsize * bavail
  } catch {
    return null
  }
}

const checkSpace = async (file: PartialFile, total: number | null, answer: OutsideAnswer): Promise<void> => {
  const free = await freeBytes(file)
  if (total === null || free === null || hasEnoughSpaceForDownload(free, total)) return
  answer.destroy()
  throw new SpaceError(total * MODEL_DOWNLOAD_SPACE_HEADROOM, free)
}

/** Another program took the room while the file was coming. */
const spaceErrorFor = async (file: PartialFile, total: number | null): Promise<SpaceError> => {
  const missing = Math.max(0, (total ?? 0) - (await file.size()))
  return new SpaceError(missing * MODEL_DOWNLOAD_SPACE_HEADROOM, (await freeBytes(file)) ?? 0)
}

/** Counts what comes in, and tells of it once a second. */
class Meter {
  readonly #totalBytes: number | null
  readonly #report: Report
  #received: number
  #reported: { readonly at: number; readonly bytes: number }

  constructor(from: number, totalBytes: number | null, report: Report) {
    this.#totalBytes = totalBytes
    this.#report = report
    this.#received = from
    this.#reported = { at: performance.now(), bytes: from }
  }

  count(bytes: number): void {
    const now = performance.now()
    this.#received += bytes
    const passedMs = now - this.#reported.at
    if (passedMs < REPORT_INTERVAL_MS) return
    const bytesPerSecond = ((this.#received - this.#reported.bytes) / passedMs) * 1000
    this.#reported = { at: now, bytes: this.#received }
    this.#report({
      status: 'progress',
      downloadedBytes: this.#received,
      totalBytes: this.#totalBytes,
      bytesPerSecond,
    })
  }
}
