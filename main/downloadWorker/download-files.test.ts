import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { EventEmitter, once } from 'node:events'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { net } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { DownloadService } from './download-service.ts'
import { HttpClient } from './http-client.ts'
import { usualPatience } from './patience.ts'
import type { DownloadMessage, FileDownload } from './protocol.ts'

type Handler = (request: IncomingMessage, response: ServerResponse) => void

const first = Buffer.alloc(300_000, 'first ')
const second = Buffer.alloc(300_000, 'second ')
const digestOf = (content: Buffer) => createHash('sha256').update(content).digest('hex')

let folder: string
let server: Server
let url: string
let answers: Handler[]
let asked: IncomingMessage[]
let told: DownloadMessage[]
let service: DownloadService

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-download-'))
  answers = []
  asked = []
  told = []
  // Each request takes the next answer; the last one holds for all others.
  server = createServer((request, response) => {
    asked.push(request)
    const answer = answers.length > 1 ? answers.shift() : answers[0]
    answer?.(request, response)
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/models/owl.gguf?signed=1`
  // Longer than a busy machine writes at one part of a file, which some lines wait for.
  const client = new HttpClient(5000)
  service = new DownloadService((message) => told.push(message), {
    client,
    newPatience: () => usualPatience(1),
  })
})

afterEach(() => {
  server.closeAllConnections()
  server.close()
  removeFolder(folder)
})

/** Breaks a line when all that came over it is on the disk, however busy the machine is. */
const breakOnceWritten = (response: ServerResponse, size: number): void => {
  const timer = setInterval(() => {
    const written = statSync(join(folder, 'owl.gguf.part'), { throwIfNoEntry: false })?.size ?? 0
    if (written >= size) response.destroy()
  }, 5)
  response.once('close', () => clearInterval(timer))
}

/** Serves a version of the file as a good host does, up to where the line breaks. */
const serve =
  (
    content: Buffer,
    { breaksAfter = Number.POSITIVE_INFINITY, isQuiet = false, etag = digestOf(content) } = {},
  ): Handler =>
  ({ headers }, response) => {
    const from = Number(/bytes=(\d+)-/.exec(headers.range ?? '')?.[1] ?? 0)
    const isSame = headers['if-range'] === undefined || headers['if-range'] === `"${etag}"`
    if (from > 0 && isSame && from >= content.length) {
      response.writeHead(416).end()
      return
    }
    const rest = isSame ? content.subarray(from) : content
    response.writeHead(from > 0 && isSame ? 206 : 200, { ETag: `"${etag}"`, 'Content-Length': rest.length })
    response.write(rest.subarray(0, breaksAfter), () => {
      if (rest.length <= breaksAfter) response.end()
      else if (!isQuiet) breakOnceWritten(response, (response.statusCode === 206 ? from : 0) + breaksAfter)
    })
  }
const refuse =
  (status: number, headers = {}): Handler =>
  (_request, response) =>
    response.writeHead(status, headers).end('no')

const download = async (more: Partial<FileDownload> = {}): Promise<DownloadMessage | undefined> => {
  await service.receive({ type: 'download-file', requestId: 'owl', url, folder, ...more })
  return told.at(-1)
}
const done = { type: 'done', requestId: 'owl' }
const file = () => readFileSync(join(folder, 'owl.gguf'))

test('a line that breaks or goes quiet costs nothing that has come already', async () => {
  answers = [
    serve(first, { breaksAfter: 100_000 }),
    serve(first, { breaksAfter: 100_000, isQuiet: true }),
    serve(first),
  ]
  expect(await download({ sha256: ` ${digestOf(first).toUpperCase()} ` })).toEqual(done)
  expect(file().equals(first)).toBe(true)
  expect(asked.map(({ headers }) => headers.range)).toEqual([undefined, 'bytes=100000-', 'bytes=200000-'])
  expect(readdirSync(folder)).toEqual(['owl.gguf'])
  expect(
    told.map((message) => (message.type === 'progress' ? message.progress.status : message.type)),
  ).toEqual(['download', 'retrying', 'retrying', 'verifying', 'done', 'done'])
})

test('a line isn’t quiet while this process stands still', async () => {
  const client = new HttpClient(300)
  service = new DownloadService((message) => told.push(message), { client })
  answers = [
    (request, response) => {
      serve(first)(request, response)
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500)
    },
  ]
  expect(await download()).toEqual(done)
  expect(asked).toHaveLength(1)
})

test.each<[string, Handler]>([
  ['says so', serve(second)],
  [
    'sends the rest of the new one all the same',
    ({ headers }, response) =>
      serve(second)({ headers: { range: headers.range } } as IncomingMessage, response),
  ],
])(
  'a file that was replaced between two tries is never mixed with the old one, when the host %s',
  async (_, host) => {
    answers = [serve(first, { breaksAfter: 100_000 }), host]
    expect(await download()).toEqual(done)
    expect(file().equals(second)).toBe(true)
  },
)

test('what a failure leaves is used by the next request, also when it was complete', async () => {
  answers = [serve(first, { breaksAfter: 50_000 })]
  expect(await download()).toMatchObject({
    type: 'error',
    message: expect.stringContaining('after 5 attempts'),
  })
  expect(readFileSync(join(folder, 'owl.gguf.part'))).toHaveLength(250_000)
  answers = [serve(first)]
  expect(await download()).toEqual(done)
  expect(asked.at(-1)?.headers.range).toBe('bytes=250000-')

  // As after a kill between the last byte and the new name.
  writeFileSync(join(folder, 'owl.gguf.part'), first)
  const origin = { address: url.replace('?signed=1', ''), version: `"${digestOf(first)}"` }
  writeFileSync(join(folder, 'owl.gguf.part.origin'), JSON.stringify(origin))
  expect(await download()).toEqual(done)
  expect(file().equals(first)).toBe(true)
})

test('a beginning that nobody can date isn’t continued', async () => {
  const undated: Handler = ({ headers }, response) => {
    expect(headers.range).toBeUndefined()
    response.writeHead(200).end(second)
  }
  writeFileSync(join(folder, 'owl.gguf.part'), first.subarray(0, 1000))
  answers = [undated]
  expect(await download()).toEqual(done)
  expect(file().equals(second)).toBe(true)
})

test('a cancel ends a download at once, also between two tries, and leaves nothing', async () => {
  for (const answer of [serve(first, { breaksAfter: 1000, isQuiet: true }), refuse(503)]) {
    service = new DownloadService((message) => told.push(message), {
      client: new HttpClient(),
      newPatience: () => usualPatience(60_000),
    })
    asked = []
    answers = [answer]
    const ended = download()
    await expect.poll(() => asked.length).toBe(1)
    await new Promise((resolve) => setTimeout(resolve, 50))
    await service.receive({ type: 'cancel', requestId: 'another' })
    await service.receive({ type: 'cancel', requestId: 'owl' })
    expect(await ended).toEqual({ type: 'cancelled', requestId: 'owl' })
    expect(readdirSync(folder)).toEqual([])
  }
})

test('ten redirects are followed, also with the headers of a resumed download', async () => {
  const lead = refuse(302, { Location: '/elsewhere' })
  answers = [...Array<Handler>(10).fill(lead), serve(first, { breaksAfter: 1000 }), lead, serve(first)]
  expect(await download()).toEqual(done)
  expect(asked.at(-1)?.headers.range).toBe('bytes=1000-')
  answers = [lead]
  expect(await download()).toMatchObject({ message: 'Download failed after 5 attempts: Too many redirects' })
})

test('a safe address never leads to one that isn’t', async () => {
  class Redirect extends EventEmitter {
    end = () => this.emit('redirect', 302, 'GET', 'http://models.example/owl.gguf', {})
    abort = () => {}
  }
  const request = vi.spyOn(net, 'request').mockImplementation(() => new Redirect() as never)
  const outcome = await download({ url: 'https://models.example/owl.gguf' })
  request.mockRestore()
  expect(outcome).toMatchObject({ message: expect.stringContaining('isn’t safe') })
})

test.each<[string, Handler, Partial<FileDownload>, string]>([
  ['is missing', refuse(404), {}, 'Download failed after 5 attempts: HTTP 404'],
  ['is empty', serve(Buffer.alloc(0)), {}, 'Downloaded file is invalid: Downloaded file is empty'],
  [
    'isn’t what it should be',
    serve(first),
    { sha256: 'abc' },
    `Checksum mismatch: expected abc, got ${digestOf(first)}`,
  ],
  ['would lie elsewhere', serve(first), { fileName: '../owl' }, 'This is no name for a file: "../owl"'],
])('a file that %s fails and leaves nothing', async (_, answer, more, message) => {
  answers = [answer]
  expect(await download(more)).toMatchObject({ type: 'error', message })
  expect(readdirSync(folder)).toEqual([])
  expect(existsSync(join(folder, '../owl'))).toBe(false)
})

test('a file that is too large for the disk is told with what it needs', async () => {
  const length = 10 ** 15
  answers = [(_request, response) => response.writeHead(200, { 'Content-Length': length }).write('a')]
  const outcome = await download()
  expect(outcome).toMatchObject({
    message: expect.stringMatching(
      /^Download failed after 5 attempts: Not enough disk space: needs ~1024454.8 GB/,
    ),
    space: { requiredMb: Math.ceil((length * 1.1) / 1024 ** 2) },
  })
})

/** Only the administrator can make a disk of a chosen size. */
const mountDisk = (path: string, size: string): boolean => {
  mkdirSync(path, { recursive: true })
  try {
    execFileSync('mount', ['-t', 'tmpfs', '-o', `size=${size}`, 'tmpfs', path], { stdio: 'ignore' })
    return true
  } catch {
    return false
  }
}

test('a disk that fills up meanwhile ends the download, which goes on once there is room', async (context) => {
  const disk = join(folder, 'disk')
  if (!mountDisk(disk, '400k')) return context.skip()
  try {
    const halves: Handler = (_request, response) => {
      response.writeHead(200, { ETag: `"${digestOf(first)}"`, 'Content-Length': first.length })
      response.write(first.subarray(0, 100_000))
      const lies = () => readdirSync(disk).some((name) => statSync(join(disk, name)).size >= 100_000)
      // Another program takes the room after the download has looked for it.
      void vi.waitUntil(lies, { timeout: 30_000 }).then(() => {
        writeFileSync(join(disk, 'other'), Buffer.alloc(200_000))
        response.end(first.subarray(100_000))
      })
    }
    answers = [halves, serve(first)]
    expect(await download({ folder: disk })).toMatchObject({ type: 'error', space: { freeMb: 0 } })
    expect(existsSync(join(disk, 'owl.gguf'))).toBe(false)

    rmSync(join(disk, 'other'))
    expect(await download({ folder: disk })).toEqual(done)
    expect(readFileSync(join(disk, 'owl.gguf')).equals(first)).toBe(true)
    expect(Number(/\d+/.exec(asked.at(-1)?.headers.range ?? '')?.[0])).toBeGreaterThanOrEqual(100_000)
  } finally {
    execFileSync('umount', [disk])
  }
})
