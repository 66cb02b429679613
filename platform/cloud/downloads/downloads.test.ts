import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { LocalServer, Router } from '../http/index.ts'
import { Downloads } from './index.ts'

const content = Buffer.from(Array.from({ length: 300_000 }, (_, index) => index % 251))
let folder: string
let file: string
let downloads: Downloads
let server: LocalServer

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'downloads-'))
  file = join(folder, 'file')
  writeFileSync(file, content)
  downloads = new Downloads()
  const router = new Router()
  router.on('GET', '/file', (asked) => downloads.reply(asked, file))
  server = new LocalServer(0, { answer: (asked) => router.handle(asked) })
  await server.open()
})

afterEach(async () => {
  await server.close()
  removeFolder(folder)
})

const ask = async (headers: Record<string, string> = {}, method = 'GET') => {
  const sent = request(`${server.url}/file`, { headers, method, agent: false })
  const [answer] = (await once(sent.end(), 'response')) as [IncomingMessage]
  const pieces: Buffer[] = []
  answer.on('data', (piece: Buffer) => pieces.push(piece))
  const isWhole = await new Promise<boolean>((resolve) => {
    answer.once('end', () => resolve(true))
    answer.once('error', () => resolve(false))
  })
  return { status: answer.statusCode, headers: answer.headers, body: Buffer.concat(pieces), isWhole }
}

test('a download that breaks off goes on where it did, until the file is whole', async () => {
  downloads.conditions = { breaksAfter: 120_000 }
  let received = Buffer.alloc(0)
  const statuses: (number | undefined)[] = []
  while (received.length < content.length) {
    const { status, body } = await ask(received.length ? { Range: `bytes=${received.length}-` } : {})
    statuses.push(status)
    received = Buffer.concat([received, body])
  }
  expect(statuses).toEqual([200, 206, 206])
  expect(received.equals(content)).toBe(true)
})

test.each([
  ['bytes=0-0', 206, content.subarray(0, 1), 'bytes 0-0/300000'],
  ['bytes=299998-', 206, content.subarray(299_998), 'bytes 299998-299999/300000'],
  ['bytes=-3', 206, content.subarray(-3), 'bytes 299997-299999/300000'],
  ['bytes=5-999999', 206, content.subarray(5), 'bytes 5-299999/300000'],
  ['bytes=300000-', 416, Buffer.alloc(0), 'bytes */300000'],
  ['bytes=0-1,5-6', 200, content, undefined],
  ['pages=1-2', 200, content, undefined],
])('%s is answered with %i', async (range, status, body, told) => {
  const answer = await ask({ Range: range })
  expect([answer.status, answer.headers['content-range']]).toEqual([status, told])
  expect(answer.body.equals(body)).toBe(true)
})

test('a file that was replaced meanwhile begins anew, and one that is known is not sent again', async () => {
  const tag = String((await ask({}, 'HEAD')).headers.etag)
  expect((await ask({ 'If-None-Match': tag })).status).toBe(304)
  expect((await ask({ 'If-Range': tag, Range: 'bytes=10-' })).status).toBe(206)
  writeFileSync(file, 'another version')
  const anew = await ask({ 'If-Range': tag, Range: 'bytes=10-' })
  expect([anew.status, anew.body.toString()]).toEqual([200, 'another version'])
})

test('the head tells the size and sends nothing', async () => {
  const { status, headers, body } = await ask({}, 'HEAD')
  expect([status, headers['content-length'], body.length]).toEqual([200, '300000', 0])
})

test('lines can be slow, go quiet, refuse and forget where they were', async () => {
  downloads.conditions = { bytesPerSecond: 1_000_000 }
  const begin = performance.now()
  expect((await ask()).body.length).toBe(300_000)
  expect(performance.now() - begin).toBeGreaterThan(200)

  downloads.conditions = { stallsAfter: 1000 }
  const { body } = await fetch(`${server.url}/file`)
  const reader = body?.getReader()
  expect((await reader?.read())?.value?.length).toBe(1000)
  const quiet = new Promise((resolve) => setTimeout(resolve, 100, 'quiet'))
  expect(await Promise.race([reader?.read(), quiet])).toBe('quiet')
  await reader?.cancel()

  downloads.conditions = { status: 503 }
  expect((await ask()).status).toBe(503)
  downloads.conditions = { ignoresRanges: true }
  expect((await ask({ Range: 'bytes=10-' })).status).toBe(200)
})
