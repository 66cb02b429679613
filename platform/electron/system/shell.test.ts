import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { shell } from './shell.ts'

const folder = mkdtempSync(join(tmpdir(), 'norvanta-shell-'))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  removeFolder(folder)
})

test('a file that no program opens is not called open', async () => {
  const opener = join(folder, 'xdg-open')
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  // On a busy machine even a program that ends at once would run on for longer than is waited for.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const answers: string[] = []
  for (const end of ['exit 3', 'exit 0', 'exec sleep 3']) {
    writeFileSync(opener, `#!/bin/sh\n${end}\n`)
    chmodSync(opener, 0o755)
    const answer = shell.openPath(opener)
    if (end.includes('sleep')) vi.runAllTimers()
    answers.push(await answer)
  }
  expect(answers).toEqual(['No program here opens this', '', ''])
})
