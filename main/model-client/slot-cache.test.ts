import { mkdtempSync, readdirSync, utimesSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import type { LlamaEndpoint } from '#shared/models'
import {
  conversationSnapshotName,
  markServerUsed,
  parkAgentSlot,
  prefixSnapshotName,
  resetSlotCache,
  restoreAgentSlot,
  saveSnapshot,
  takePrefixRestoreTurn,
} from './slot-cache.ts'

let server: Server
let endpoint: LlamaEndpoint
let folder: string
let asked: string[]
let status: number

beforeEach(async () => {
  resetSlotCache()
  folder = mkdtempSync(join(tmpdir(), 'norvanta-slots-'))
  asked = []
  status = 200
  server = createServer(async (request, response) => {
    const { filename } = (await json(request)) as { filename: string }
    const action = new URL(request.url ?? '', 'http://localhost').searchParams.get('action')
    asked.push(`${action} ${filename}`)
    if (action === 'save' && status === 200) writeFileSync(join(folder, filename), '')
    response.writeHead(status).end('{}')
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  endpoint = { host: '127.0.0.1', port, apiKey: 'key', slotSaveDir: folder, slotSnapshotKey: 'a' }
})
afterEach(() => {
  server.close()
  removeFolder(folder)
})

test('the conversation is put aside once, and brought back once', async () => {
  await restoreAgentSlot(endpoint)
  await parkAgentSlot(endpoint)
  await parkAgentSlot(endpoint)
  await restoreAgentSlot(endpoint)
  await restoreAgentSlot(endpoint)
  expect(asked).toEqual(['save agent-slot.bin', 'restore agent-slot.bin'])
})

test('a server that refuses, or is gone, only costs time', async () => {
  status = 501
  await parkAgentSlot(endpoint)
  await restoreAgentSlot(endpoint)
  expect(asked).toEqual(['save agent-slot.bin'])
  expect(await saveSnapshot({ ...endpoint, port: 1 }, 'prefix-a.bin')).toBe(false)
})

test('the beginning is restored for a fresh server, and again after something else was in it', async () => {
  expect([takePrefixRestoreTurn(endpoint), takePrefixRestoreTurn(endpoint)]).toEqual([true, false])
  markServerUsed(endpoint)
  await parkAgentSlot(endpoint)
  await parkAgentSlot(endpoint)
  expect([takePrefixRestoreTurn(endpoint), takePrefixRestoreTurn(endpoint)]).toEqual([true, false])
})

test('of each kind, the new file and the newest one before it stay', async () => {
  for (const [index, name] of ['conv-1.bin', 'prefix-1.bin', 'prefix-2.bin', 'agent-slot.bin'].entries()) {
    writeFileSync(join(folder, name), '')
    utimesSync(join(folder, name), index, index)
  }
  expect(await saveSnapshot(endpoint, 'prefix-3.bin')).toBe(true)
  expect(readdirSync(folder).sort()).toEqual(['agent-slot.bin', 'conv-1.bin', 'prefix-2.bin', 'prefix-3.bin'])
})

test('another model finds no files of this one', () => {
  const { slotSnapshotKey: _, ...without } = endpoint
  const names = [endpoint, { ...endpoint, slotSnapshotKey: 'b' }].map((one) => prefixSnapshotName(one, 'x'))
  expect(new Set(names).size).toBe(2)
  expect(names[0]).toMatch(/^prefix-[\da-f]{16}\.bin$/)
  expect([prefixSnapshotName(without, 'x'), conversationSnapshotName(endpoint, '')]).toEqual([null, null])
})
