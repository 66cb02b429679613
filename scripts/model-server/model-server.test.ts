import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { fetchModelServer, fetchWhisperServer } from './index.ts'

let folder: string
let server: Server
let asked: string[]
let location: string | undefined

beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue()
  folder = mkdtempSync(join(tmpdir(), 'norvanta-model-server-'))
  mkdirSync(join(folder, 'release/build'), { recursive: true })
  writeFileSync(join(folder, 'release/build/llama-server'), 'program')
  execFileSync('tar', ['-czf', join(folder, 'release.tar.gz'), '-C', join(folder, 'release'), 'build'])
  asked = []
  location = undefined
  server = createServer((request, response) => {
    asked.push(request.url ?? '')
    if (location) response.writeHead(302, { location }).end()
    else response.end(readFileSync(join(folder, 'release.tar.gz')))
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
})
afterEach(() => {
  server.close()
  removeFolder(folder)
})

const fetchWith = (tag: string) => {
  const { port } = server.address() as AddressInfo
  const env = { LLAMA_BINARY_BASE_URL: `http://127.0.0.1:${port}`, LLAMA_BINARY_TAG: tag }
  return fetchModelServer(join(folder, 'llama'), { platform: 'darwin', arch: 'arm64', env })
}

test('a checkout gets the server once, and again when another version is wanted', async () => {
  expect(await fetchWith('b1')).toEqual(['mac-metal-arm64'])
  expect(await fetchWith('b1')).toEqual([])
  expect(await fetchWith('b2')).toEqual(['mac-metal-arm64'])
  expect(asked).toEqual(['/b1/llama-b1-bin-macos-arm64.tar.gz', '/b2/llama-b2-bin-macos-arm64.tar.gz'])
  expect(readFileSync(join(folder, 'llama/mac-metal-arm64/build/llama-server'), 'utf8')).toBe('program')
})

test('it gets the server for speech, too, once it is known from where', async () => {
  const machine = { platform: 'darwin', arch: 'arm64' }
  const fetchInto = (env: Partial<Record<string, string>>) =>
    fetchWhisperServer(join(folder, 'whisper'), { ...machine, env })
  expect(await fetchInto({})).toEqual([])
  const { port } = server.address() as AddressInfo
  const env = { WHISPER_BINARY_CDN_BASE_URL: `http://127.0.0.1:${port}`, WHISPER_BINARY_TAG: 'b1' }
  expect(await fetchInto(env)).toEqual(['mac-metal-arm64', 'ggml-silero-v5.1.2.bin'])
  expect(await fetchInto(env)).toEqual([])
  expect(asked).toEqual(['/b1/whisper-b1-bin-mac-metal-arm64.tar.gz', '/ggml-silero-v5.1.2.bin'])
  expect(readdirSync(join(folder, 'whisper/models'))).toEqual(['ggml-silero-v5.1.2.bin'])
})

test('nothing is taken from an address that isn’t safe, and what is there stays', async () => {
  await fetchWith('b1')
  location = 'http://example.com/llama.tar.gz'
  await expect(fetchWith('b2')).rejects.toThrow("http://example.com isn't reached over https")
  expect(readdirSync(join(folder, 'llama'))).toEqual(['mac-metal-arm64'])
  expect(readFileSync(join(folder, 'llama/mac-metal-arm64/.tag'), 'utf8')).toBe('b1')
})
