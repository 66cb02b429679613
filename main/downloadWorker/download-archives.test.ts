import { createHash } from 'node:crypto'
import { once } from 'node:events'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { zip } from '#main/downloads/testing'
import { removeFolder } from '#shared/lib/testing'
import { DownloadService } from './download-service.ts'
import { HttpClient } from './http-client.ts'
import { usualPatience } from './patience.ts'
import type { ArchiveDownload, DownloadMessage } from './protocol.ts'

let folder: string
let server: Server
let content: Buffer
let told: DownloadMessage[]
let service: DownloadService
const build = () => join(folder, 'build')

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-archive-'))
  told = []
  server = createServer((_request, response) => response.end(content)).listen(0, '127.0.0.1')
  await once(server, 'listening')
  service = new DownloadService((message) => told.push(message), {
    client: new HttpClient(),
    newPatience: () => usualPatience(1),
  })
})
afterEach(() => {
  server.close()
  removeFolder(folder)
})

const download = async (more: Partial<ArchiveDownload> = {}): Promise<DownloadMessage | undefined> => {
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/build.zip`
  await service.receive({ type: 'download-archive', requestId: 'build', url, folder: build(), ...more })
  return told.at(-1)
}
const done = { type: 'done', requestId: 'build' }

test('an archive becomes the folder, and its programs can be run', async () => {
  content = zip({
    'bin/': {},
    'bin/server': { content: 'x'.repeat(200_000), mode: 0o755 },
    LICENSE: { content: 'free' },
  })
  const sha256 = createHash('sha256').update(content).digest('hex')
  expect(await download({ sha256 })).toEqual(done)
  expect(readdirSync(build()).sort()).toEqual(['LICENSE', 'bin'])
  expect(readFileSync(join(build(), 'bin/server'), 'utf8')).toHaveLength(200_000)
  expect([
    statSync(join(build(), 'bin/server')).mode & 0o111,
    statSync(join(build(), 'LICENSE')).mode & 0o111,
  ]).toEqual([0o111, 0])
  expect(readdirSync(folder)).toEqual(['build'])
})

test('a part of a folder is replaced, and what lies beside it stays', async () => {
  mkdirSync(join(build(), 'owl'), { recursive: true })
  writeFileSync(join(build(), 'owl/old.gguf'), 'old')
  writeFileSync(join(build(), 'other'), 'other')
  content = zip({ 'owl/owl.gguf': { content: 'new' } })
  expect(await download({ contentPath: './owl' })).toEqual(done)
  expect(readdirSync(build()).sort()).toEqual(['other', 'owl'])
  expect(readdirSync(join(build(), 'owl'))).toEqual(['owl.gguf'])
})

test.each<[string, () => Buffer, Partial<ArchiveDownload>, string]>([
  [
    'leads out of its folder',
    () => zip({ a: {}, '../evil.txt': { content: 'evil' } }),
    {},
    'Extraction failed (file may be corrupted): Unsafe zip entry: ../evil.txt',
  ],
  ['is broken', () => zip({ a: { content: 'abc' } }).subarray(0, 40), {}, 'Extraction failed'],
  ['is another', () => zip({ a: {} }), { sha256: 'abc' }, 'Checksum mismatch: expected abc'],
  ['lacks what is wanted', () => zip({ a: {} }), { contentPath: 'owl/owl.gguf' }, 'no such file'],
  [
    'is to lie elsewhere',
    () => zip({ a: {} }),
    { contentPath: '../owl' },
    'This path leads out of its folder: "../owl"',
  ],
])('an archive that %s fails, and nothing half-way stays', async (_, make, more, message) => {
  content = make()
  expect(await download(more)).toMatchObject({ type: 'error', message: expect.stringContaining(message) })
  const left = existsSync(build()) ? readdirSync(build()) : readdirSync(folder)
  expect(left).toEqual([])
})
