import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import fs from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { build } from 'vite'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { lacksUnix, removeFolder } from '#shared/lib/testing'
import { JsonFile, makeTemporaryFolder, removeLeftFolders, userBucket, writeFileAtomic } from './index.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-files-'))
})
afterEach(() => {
  vi.restoreAllMocks()
  removeFolder(folder)
})

it('finds what a process has left in temporary folders, and leaves those of others', async () => {
  // Windows has other names for it.
  for (const name of ['TMPDIR', 'TEMP', 'TMP']) vi.stubEnv(name, folder)
  const child = spawn(process.execPath, ['-e', ''])
  await once(child, 'exit')
  mkdirSync(join(folder, `norvanta-narration-${child.pid}-aB3dE6/inside`), { recursive: true })
  mkdirSync(join(folder, 'norvanta-other-aB3dE6'))
  const own = await makeTemporaryFolder('narration')
  await removeLeftFolders()
  vi.unstubAllEnvs()
  expect(readdirSync(folder).sort()).toEqual([basename(own), 'norvanta-other-aB3dE6'].sort())
})

describe('a file that is written', () => {
  it('is private and leaves nothing beside it', async () => {
    const path = join(folder, 'new/folder/file.json')
    await writeFileAtomic(path, 'text')
    if (!lacksUnix()) expect(statSync(path).mode & 0o777).toBe(0o600)
    expect(readdirSync(join(folder, 'new/folder'))).toEqual(['file.json'])
  })

  const failing = (code: string) => Object.assign(new Error(code), { code })

  it('waits for another program that has the old one open', async () => {
    vi.spyOn(fs, 'rename').mockRejectedValueOnce(failing('EPERM')).mockRejectedValueOnce(failing('EBUSY'))
    const file = new JsonFile(join(folder, 'file.json'))
    await file.write('new')
    vi.spyOn(fs, 'readFile').mockRejectedValueOnce(failing('EBUSY')).mockRejectedValueOnce(failing('EMFILE'))
    expect(await file.read()).toBe('new')
  })

  it('keeps its old content when the disk is full', async () => {
    const file = new JsonFile(join(folder, 'file.json'))
    await file.write('old')
    vi.spyOn(fs, 'writeFile').mockImplementationOnce(async (path) => {
      writeFileSync(path as string, '"ne')
      throw failing('ENOSPC')
    })
    await expect(file.write('new')).rejects.toThrow('ENOSPC')
    expect(await file.read()).toBe('old')
    expect(readdirSync(folder)).toEqual(['file.json'])
  })

  it('is the old one or the new one when the process is killed while writing', async () => {
    const program = join(folder, 'program')
    const filling = 8_000_000
    writeFileSync(
      join(folder, 'writer.ts'),
      `import { JsonFile } from ${JSON.stringify(join(import.meta.dirname, 'json-file.ts'))}
      const file = new JsonFile(process.argv[2])
      for (let round = 0; ; round++) {
        await file.write([round, 'x'.repeat(${filling}), round])
        if (round === 0) process.send('written')
      }`,
    )
    await build({
      configFile: false,
      logLevel: 'error',
      build: { ssr: join(folder, 'writer.ts'), outDir: program },
    })
    const [entry = ''] = readdirSync(program)

    for (const part of [0, 0.5]) {
      const data = mkdtempSync(join(folder, 'data-'))
      const writer = spawn(process.execPath, [join(program, entry), join(data, 'file.json')], {
        stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
      })
      await once(writer, 'message')
      const isHalfWritten = (name: string) => {
        const size = statSync(join(data, name), { throwIfNoEntry: false })?.size ?? 0
        return size > part * filling && size < filling
      }
      // Without a pause: a file is half written for some milliseconds only.
      const end = Date.now() + 30_000
      while (!readdirSync(data).some(isHalfWritten)) if (Date.now() > end) throw new Error('It never writes')
      writer.kill('SIGKILL')
      await once(writer, 'exit')

      const [first, text, last] = new JsonFile(join(data, 'file.json')).readSync() as [number, string, number]
      expect([text.length, last]).toEqual([filling, first])
    }
  }, 120_000)
})

it('a user’s bucket doesn’t name the user', () => {
  expect(userBucket('abc')).toBe('ba7816bf8f01cfea414140de5dae2223')
  expect([userBucket(null), userBucket('')]).toEqual(['anonymous', 'anonymous'])
})
