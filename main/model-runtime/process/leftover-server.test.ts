import { spawn } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { answersToKey, LeftoverServer } from './index.ts'

test('a program that got the number of a former server is left alone, whoever answers at its port', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-leftover-'))
  const stranger = createServer((_request, response) => response.end('Welcome!'))
  const program = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'])
  try {
    await new Promise<void>((resolve) => stranger.listen(0, '127.0.0.1', resolve))
    const url = `http://127.0.0.1:${(stranger.address() as AddressInfo).port}`
    const note = join(folder, 'running.json')
    writeFileSync(note, JSON.stringify({ pid: program.pid, url, mark: 'key' }))
    await new LeftoverServer(note, answersToKey).end()
    await new Promise((resolve) => setTimeout(resolve, 100))
    expect(program.signalCode).toBe(null)
  } finally {
    program.kill()
    stranger.close()
    removeFolder(folder)
  }
})
