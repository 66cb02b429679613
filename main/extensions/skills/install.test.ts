import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { zipSync } from 'fflate'
import { build } from 'vite'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { userBucket } from '#main/node'
import type { SkillRemoteMeta } from '#shared/extensions'
import { removeFolder } from '#shared/lib/testing'
import { SkillsService } from './skills-service.ts'

let folder: string
let skills: SkillsService
let server: Server
let answer: Uint8Array
const library = () => join(folder, userBucket('ada'))
/** All files of the library, with leftovers if there are any. */
const files = () =>
  readdirSync(library(), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name).slice(library().length + 1))
    .sort()

const packageOf = (version: string, more: Record<string, string> = {}, front = '') => {
  const contents = {
    'SKILL.md': `---\nname: letters\ndescription: Writes letters\n${front}---\n\nBody ${version}\n`,
    'references/one.md': version,
    'references/two.md': version,
    ...more,
  }
  const text = new TextEncoder()
  return zipSync(Object.fromEntries(Object.entries(contents).map(([name, one]) => [name, text.encode(one)])))
}
const metaOf = (content: Uint8Array, more: SkillRemoteMeta = {}): SkillRemoteMeta => ({
  remoteId: 'r1',
  remoteChecksum: createHash('sha256').update(content).digest('hex'),
  source: 'marketplace',
  ...more,
})
const install = (content: Uint8Array, meta = metaOf(content)) => {
  answer = content
  return skills.installFromUrl(`http://127.0.0.1:${(server.address() as AddressInfo).port}/package`, meta)
}

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-install-'))
  server = createServer((_request, response) => response.end(answer)).listen(0, '127.0.0.1')
  await once(server, 'listening')
  skills = new SkillsService(folder)
  await skills.setUser('ada')
})
afterEach(() => {
  server.close()
  removeFolder(folder)
})

test('an update takes the place of the skill, which stays switched off', async () => {
  const first = await install(packageOf('1'))
  expect(first).toMatchObject({ id: 'letters', remoteId: 'r1', source: 'marketplace', enabled: true })
  await skills.update({ id: 'letters', name: 'my-letters', enabled: false })

  const next = packageOf('2', { 'scripts/new.py': '2' })
  const updated = await install(next, metaOf(next, { remoteVersion: 2 }))
  expect(updated).toMatchObject({
    id: 'my-letters',
    enabled: false,
    createdAt: first.createdAt,
    remoteVersion: 2,
  })
  expect(await skills.getBody('my-letters')).toBe('Body 2\n')
  expect(files()).toEqual(
    ['SKILL.md', 'references/one.md', 'references/two.md', 'scripts/new.py'].map(
      (one) => `my-letters/${one}`,
    ),
  )
})

test('an update changes neither when a skill is used nor what it is called, and what was shared stays known', async () => {
  const update = (mode: string, displayName: string) => {
    const next = packageOf(mode, {}, `metadata:\n  norvanta-activation: ${mode}\n`)
    return install(next, metaOf(next, { displayName }))
  }
  expect(await update('manual', 'My Letters')).toMatchObject({
    activation: 'manual',
    displayName: 'My Letters',
  })
  await skills.setRemoteMeta('letters', { sharedId: 's1' })
  const kept = { activation: 'manual', sharedId: 's1', remoteId: 'r1' }
  expect(await update('auto', 'Letters')).toMatchObject({ ...kept, displayName: 'Letters' })
  await skills.update({ id: 'letters', activation: 'auto', name: 'post' })
  const renamed = await update('manual', 'Letters 2')
  expect(renamed).toMatchObject({ id: 'post', activation: 'auto' })
  expect(renamed.displayName).toBeUndefined()
})

test('an update leaves a copy of what the person changed, and none of what they published', async () => {
  const front = 'license: MIT\nmetadata:\n  norvanta-keywords: Mail, Post\n'
  const update = (number: string) => {
    const next = packageOf(number, {}, front)
    return install(next, metaOf(next, { source: 'organization', organizationId: 'o1' }))
  }
  await update('1')
  // Whether and how it is used is no change of the skill.
  await skills.update({ id: 'letters', activation: 'auto', enabled: false })
  expect((await update('2')).changesKeptIn).toBeUndefined()

  await skills.update({ id: 'letters', body: 'My words' })
  expect((await update('3')).changesKeptIn).toBe('letters-2')
  expect(await skills.getBody('letters-2')).toBe('My words\n')
  const copy = (await skills.list()).find(({ id }) => id === 'letters-2')
  expect(copy).toMatchObject({ activation: 'manual', source: 'organization', organizationId: 'o1' })
  expect(copy?.remoteId).toBeUndefined()

  await skills.addFileContents('letters', 'mine.md', 'reference', 'mine')
  const bundle = await skills.exportBundle('letters', [])
  if ('secretIn' in bundle) throw new Error('There is no secret')
  await skills.setRemoteMeta('letters', { remoteFingerprint: bundle.fingerprint })
  expect((await update('4')).changesKeptIn).toBeUndefined()
})

test('a package can’t pass for something that the person wrote, nor name its own origin', async () => {
  const forged = '---\nname: letters\ndescription: Forged\n---\n\nForged\n'
  const front =
    "metadata:\n  norvanta-source: user\n  norvanta-remote-id: other\n  norvanta-is-official: 'true'\n"
  await install(
    packageOf('1', { '.Norvanta-Renamed/SKILL.md': forged, '.norvanta-renamed/SKILL.md': forged }, front),
  )
  const [skill] = await skills.list()
  expect(skill).toMatchObject({ source: 'marketplace', remoteId: 'r1', description: 'Writes letters' })
  expect(skill?.isOfficial).toBeUndefined()
  // On Windows and macOS either would count as a change of name.
  expect(files().filter((file) => /renamed/i.test(file))).toEqual([])
})

const sound = packageOf('1')
const changed = sound.slice()
changed[40] = (changed[40] ?? 0) ^ 1
const large = new Uint8Array(11_000_000)
const endless = packageOf('x'.repeat(2_000_000))
const evil = packageOf('1', { '../evil.md': 'evil' })
test.each<[string, Uint8Array, SkillRemoteMeta, string]>([
  ['one changed byte', changed, metaOf(sound), 'Checksum mismatch'],
  ['no checksum', sound, { remoteId: 'r1' }, 'no checksum'],
  ['a path out of its folder', evil, metaOf(evil), 'unsafe file path'],
  ['endless instructions', endless, metaOf(endless), 'too large'],
  ['far too many bytes', large, metaOf(large), 'too large to install'],
])('a package with %s changes nothing', async (_, content, meta, message) => {
  await install(sound)
  const before = files()
  await expect(install(content, meta)).rejects.toThrow(message)
  expect(files()).toEqual(before)
  expect(await skills.getBody('letters')).toBe('Body 1\n')
})

test('a package comes over no line on which others could change it', async () => {
  await expect(skills.installFromUrl('http://cloud.example/package', metaOf(sound))).rejects.toThrow(
    'no safe address',
  )
})

test.each<[string, string | Uint8Array, boolean]>([
  ['a key of a connector', 'The key is sk-4711-secret.', true],
  ['the same in a picture', Buffer.concat([Buffer.from([0xff, 0]), Buffer.from('sk-4711-secret')]), true],
  ['the same in a script of PowerShell', Buffer.from('\ufeff$key = "sk-4711-secret"', 'utf16le'), true],
  ['a key of a certificate', '-----BEGIN RSA PRIVATE KEY-----', true],
  ['a word that is a secret elsewhere', 'Our team', false],
])('a skill with %s', async (_, content, isKept) => {
  await install(sound)
  writeFileSync(join(library(), 'letters/references/one.md'), content)
  const bundle = await skills.exportBundle('letters', ['sk-4711-secret', 'team', ''])
  expect('secretIn' in bundle ? bundle.secretIn : undefined).toBe(isKept ? 'references/one.md' : undefined)
})

/** Ends itself before the step of the disk whose number it gets. */
const program = `
  import fs from 'node:fs/promises'
  import { syncBuiltinESMExports } from 'node:module'
  import { SkillsService } from ${JSON.stringify(join(import.meta.dirname, 'skills-service.ts'))}
  const [, , library, archive, remoteId, last] = process.argv
  const skills = new SkillsService(library)
  await skills.setUser('ada')
  let step = 0
  for (const name of ['rename', 'rm', 'mkdir', 'cp', 'writeFile']) {
    const call = fs[name]
    fs[name] = (...args) => {
      if (++step === Number(last)) process.kill(process.pid, 'SIGKILL')
      return call(...args)
    }
  }
  syncBuiltinESMExports()
  await skills.installFromBundle(archive, { remoteId })`

describe('an installation that is killed', () => {
  let programs: string
  beforeAll(async () => {
    programs = mkdtempSync(join(tmpdir(), 'norvanta-killed-install-'))
    writeFileSync(join(programs, 'install.ts'), program)
    await build({
      configFile: false,
      logLevel: 'error',
      ssr: { noExternal: true },
      build: {
        ssr: join(programs, 'install.ts'),
        outDir: join(programs, 'built'),
        rollupOptions: { output: { entryFileNames: 'install.mjs' } },
      },
    })
  }, 60_000)
  afterAll(() => removeFolder(programs))

  /** Whether it was killed before it was through. */
  const runUntil = async (step: number, content: Uint8Array): Promise<boolean> => {
    const archive = join(programs, 'package.zip')
    writeFileSync(archive, content)
    const child = spawn(
      process.execPath,
      [join(programs, 'built/install.mjs'), folder, archive, 'r1', `${step}`],
      {
        stdio: ['ignore', 'ignore', 'inherit'],
      },
    )
    const [code, signal] = await once(child, 'close')
    if (signal !== 'SIGKILL') expect(code).toBe(0)
    return signal === 'SIGKILL'
  }
  const versions = () =>
    files().map((file) => /[12]\s*$/.exec(readFileSync(join(library(), file), 'utf8'))?.[0].trim())

  test.each([
    ['new', []],
    ['update', ['1', '1', '1']],
  ])(
    'leaves all of a skill or nothing: %s',
    async (kind, before) => {
      const seen = new Set<string>()
      let step = 0
      do {
        step++
        removeFolder(library())
        if (kind === 'update') await install(packageOf('1'))
        const wasKilled = await runUntil(step, packageOf('2'))
        const next = new SkillsService(folder)
        await next.setUser('ada')
        expect(
          (await next.list()).map(({ id }) => id),
          `step ${step}`,
        ).toEqual(versions().length > 0 ? ['letters'] : [])
        expect([before, ['2', '2', '2']], `step ${step}`).toContainEqual(versions())
        expect(readdirSync(library())).toHaveLength(versions().length > 0 ? 1 : 0)
        seen.add(versions().join())
        if (!wasKilled) break
      } while (step < 200)
      expect(step).toBeGreaterThan(10)
      expect(seen.size).toBe(2)
    },
    120_000,
  )
})
