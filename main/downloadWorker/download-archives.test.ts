import { createHash } from 'node:crypto'
import { once } from 'node:events'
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
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { crc32, deflateRawSync } from 'node:zlib'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { DownloadService } from './download-service.ts'
import { HttpClient } from './http-client.ts'
import type { ArchiveDownload, DownloadMessage } from './protocol.ts'

interface Entry {
  readonly content?: string
  readonly mode?: number
}

/** An archive as programs on Unix make it. */
const zip = (entries: Readonly<Record<string, Entry>>): Buffer => {
  const files: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [name, { content = '', mode = 0o644 }] of Object.entries(entries)) {
    const packed = deflateRawSync(content)
    const common = Buffer.alloc(26)
    common.writeUInt16LE(20, 0)
    common.writeUInt16LE(8, 4)
    common.writeUInt32LE(crc32(content), 10)
    common.writeUInt32LE(packed.length, 14)
    common.writeUInt32LE(Buffer.byteLength(content), 18)
    common.writeUInt16LE(Buffer.byteLength(name), 22)
    const rest = Buffer.alloc(14)
    rest.writeUInt32LE(mode * 0x10000, 6)
    rest.writeUInt32LE(offset, 10)
    const file = Buffer.concat([Buffer.from('PK\x03\x04'), common, Buffer.from(name), packed])
    directory.push(Buffer.from('PK\x01\x02\x14\x03'), common, rest, Buffer.from(name))
    files.push(file)
    offset += file.length
  }
  const end = Buffer.alloc(18)
  end.writeUInt16LE(Object.keys(entries).length, 4)
  end.writeUInt16LE(Object.keys(entries).length, 6)
  end.writeUInt32LE(Buffer.concat(directory).length, 8)
  end.writeUInt32LE(offset, 12)
  return Buffer.concat([...files, ...directory, Buffer.from('PK\x05\x06'), end])
}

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
    firstPauseMs: 1,
  })
})
afterEach(() => {
  server.close()
  rmSync(folder, { recursive: true, force: true })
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
