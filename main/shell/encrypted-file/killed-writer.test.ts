import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { build } from 'vite'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { EncryptedUserJsonFile } from './index.ts'

const folder = mkdtempSync(join(tmpdir(), 'norvanta-killed-'))
const program = join(folder, 'program')
const data = join(folder, 'data')

/** Adds entries of 100 KB to what it finds, and tells of each one that is saved. */
const writer = `
  import { EncryptedUserJsonFile } from ${JSON.stringify(join(import.meta.dirname, 'encrypted-user-json-file.ts'))}
  import { FakeEncryption } from ${JSON.stringify(join(import.meta.dirname, '../testing/encryption.ts'))}
  const file = new EncryptedUserJsonFile({ baseDir: ${JSON.stringify(data)}, namespace: 'test', encryption: new FakeEncryption() })
  let list = (await file.read('anna')) ?? []
  for (;;) {
    list = [...list, { number: list.length, text: 'ä'.repeat(50_000) }]
    await file.write('anna', list)
    process.send(list.length)
  }`

beforeAll(async () => {
  writeFileSync(join(folder, 'writer.ts'), writer)
  await build({
    configFile: false,
    logLevel: 'error',
    ssr: { noExternal: true },
    build: { ssr: join(folder, 'writer.ts'), outDir: program },
  })
}, 60_000)
afterAll(() => removeFolder(folder))

it('a writer that is killed at any moment loses nothing that was saved', async () => {
  const entry = readdirSync(program).find((name) => name.startsWith('writer')) ?? ''
  let saved = 0
  for (let kill = 0; kill < 6; kill++) {
    const child = spawn(process.execPath, [join(program, entry)], {
      stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    })
    child.on('message', (length) => {
      saved = Number(length)
    })
    await once(child, 'message')
    await delay(kill * 13)
    child.kill('SIGKILL')
    await once(child, 'close')
    const file = new EncryptedUserJsonFile({
      baseDir: data,
      namespace: 'test',
      encryption: new FakeEncryption(),
    })
    const list = (await file.read('anna')) as { number: number }[]
    expect(list.length).toBeGreaterThanOrEqual(saved)
    expect(list.map(({ number }) => number)).toEqual(list.map((_, index) => index))
  }
}, 120_000)
