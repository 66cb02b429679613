import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { expect, onTestFinished, test, vi } from 'vitest'
import { conversationSnapshotName } from '#main/model-client'
import { removeFolder } from '#shared/lib/testing'
import { PromptCache } from './prompt-cache.ts'

test('a conversation that is deleted leaves no file, also when it is being put aside or goes on', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const slotSaveDir = mkdtempSync(join(tmpdir(), 'norvanta-slots-'))
  const saves: (() => void)[] = []
  const server = createServer(async (request, response) => {
    const { filename } = (await json(request)) as { filename: string }
    saves.push(() => {
      writeFileSync(join(slotSaveDir, filename), '')
      response.end('{}')
    })
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.restoreAllMocks()
    server.close()
    removeFolder(slotSaveDir)
  })
  const { port } = server.address() as AddressInfo
  const endpoint = { host: '127.0.0.1', port, apiKey: 'key', slotSaveDir, slotSnapshotKey: 'a' }
  const cache = new PromptCache(
    () => endpoint,
    async () => undefined,
  )
  const converse = async (content: string) => {
    await cache.prepare(null, [{ role: 'user', content }], new AbortController().signal)
    cache.saveConversationWhenIdle(5000)
    vi.advanceTimersByTime(3000)
  }
  /** Lets the server write the next file. */
  const save = async () => {
    while (saves.length === 0) await new Promise(setImmediate)
    saves.shift()?.()
  }

  await converse('Write to Ada')
  while (saves.length === 0) await new Promise(setImmediate)
  const forgotten = cache.forgetConversations()
  await save()
  await forgotten
  expect(readdirSync(slotSaveDir)).toEqual([])

  await converse('Write to Ada')
  await converse('Write to Bob')
  await save()
  while (readdirSync(slotSaveDir).length === 0) await new Promise(setImmediate)
  expect(readdirSync(slotSaveDir)).toEqual([conversationSnapshotName(endpoint, 'Write to Bob')])
})
