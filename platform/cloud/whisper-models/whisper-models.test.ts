import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { startCloud } from '../index.ts'

test('every model of Whisper is to be had, in parts as well, and a real one takes the place of practice', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'whisper-models-'))
  const cloud = await startCloud({ port: 0, dataFolder })
  const get = (path: string, headers = {}) => fetch(`${cloud.url}/voice/${path}`, { headers })
  try {
    const all = Buffer.from(await (await get('whisper/whisper-tiny-q5_1.zip')).arrayBuffer())
    expect(all.toString('latin1')).toMatch(/^PK.*whisper-tiny-q5_1\/ggml-tiny-q5_1\.bin/s)
    const rest = await get('whisper/whisper-tiny-q5_1.zip', { Range: 'bytes=10-' })
    expect([rest.status, Buffer.from(await rest.arrayBuffer()).equals(all.subarray(10))]).toEqual([206, true])

    writeFileSync(join(dataFolder, 'whisper-models/whisper-tiny-q5_1.zip'), 'a real one')
    expect(await (await get('whisper/whisper-tiny-q5_1.zip')).text()).toBe('a real one')
    expect((await get('whisper/other.zip')).status).toBe(404)

    mkdirSync(join(dataFolder, 'whisper-runtimes/b1'), { recursive: true })
    writeFileSync(join(dataFolder, 'whisper-runtimes/b1/whisper-b1.zip'), 'a build')
    expect(await (await get('runtimes/b1/whisper-b1.zip')).text()).toBe('a build')
  } finally {
    await cloud.close()
    removeFolder(dataFolder)
  }
})
