import { spawn } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { answersToKey, LeftoverServer } from './index.ts'

test.each([
  ['answers everybody', () => 200],
  ['fails after its first answer', (asked: number) => (asked === 1 ? 200 : 503)],
])('a program with the number of a former server is left alone when a stranger %s', async (_, status) => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-leftover-'))
  let asked = 0
  const stranger = createServer((_request, response) => response.writeHead(status(++asked)).end('Welcome!'))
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
