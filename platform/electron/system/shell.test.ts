import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { shell } from './shell.ts'

const folder = mkdtempSync(join(tmpdir(), 'norvanta-shell-'))
afterEach(() => {
  vi.unstubAllEnvs()
  removeFolder(folder)
})

test('a file that no program opens is not called open', async () => {
  const opener = join(folder, 'xdg-open')
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  const answers: string[] = []
  for (const end of ['exit 3', 'exit 0', 'exec sleep 3']) {
    writeFileSync(opener, `#!/bin/sh\n${end}\n`)
    chmodSync(opener, 0o755)
    answers.push(await shell.openPath(opener))
  }
  expect(answers).toEqual(['No program here opens this', '', ''])
})
