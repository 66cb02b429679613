import { createCipheriv, hkdfSync } from 'node:crypto'
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { userBucket } from '#main/node'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { EncryptedUserJsonFile, type RunKeychainCall } from './index.ts'

let folder: string
let encryption: FakeEncryption
const logged = { error: vi.spyOn(console, 'error'), warn: vi.spyOn(console, 'warn') }

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-encrypted-'))
  encryption = new FakeEncryption()
  for (const spy of Object.values(logged)) spy.mockReset().mockReturnValue()
})
afterEach(() => removeFolder(folder))

const start = (runKeychainCall?: RunKeychainCall) =>
  new EncryptedUserJsonFile({ baseDir: folder, namespace: 'projects', encryption, runKeychainCall })
const pathOf = (userId: string | null, extension: string) =>
  join(folder, `${userBucket(userId)}.${extension}`)
const recordOf = (userId: string | null, extension: string) =>
  JSON.parse(readFileSync(pathOf(userId, extension), 'utf8'))
const keyExtensions = ['key', 'key.copy']
const asideFiles = () => readdirSync(folder).filter((name) => /\.enc\.unreadable-\d+$/.test(name))

/** A pair of files written by hand as the format is documented, without our own code. */
const writeByHand = (userId: string | null, value: unknown, changes: object = {}) => {
  const dek = Buffer.alloc(32, 7)
  const salt = Buffer.alloc(16, 1)
  const iv = Buffer.alloc(12, 2)
  const key = hkdfSync('sha256', dek, salt, `norvanta-projects:${userId ?? 'anonymous'}`, 32)
  const cipher = createCipheriv('aes-256-gcm', Buffer.from(key), iv)
  const ct = Buffer.concat([cipher.update(JSON.stringify(value)), cipher.final()]).toString('base64')
  const record = { salt: salt.toString('base64'), iv: iv.toString('base64'), ct }
  const tag = cipher.getAuthTag().toString('base64')
  writeFileSync(pathOf(userId, 'enc'), JSON.stringify({ v: 1, ...record, tag, ...changes }))
  const wrapped = encryption.encryptString(dek.toString('base64')).toString('base64')
  writeFileSync(pathOf(userId, 'key'), JSON.stringify({ v: 1, wrapped: true, dek: wrapped }))
  return { tag: cipher.getAuthTag() }
}

describe('an encrypted file', () => {
  it.each(['user-1', null])(
    'comes back after a restart and shows nothing on disk (user %s)',
    async (userId) => {
      const value = [{ name: 'Größe 你好' }]
      const file = start()
      expect(await file.read(userId)).toBeNull()
      expect(readdirSync(folder)).toEqual([])
      await file.write(userId, value)
      expect(await start().read(userId)).toEqual(value)

      const first = recordOf(userId, 'enc')
      expect(Object.keys(first)).toEqual(['v', 'alg', 'kdf', 'salt', 'iv', 'tag', 'ct'])
      await file.write(userId, value)
      const second = recordOf(userId, 'enc')
      for (const field of ['salt', 'iv', 'tag', 'ct']) expect(second[field]).not.toBe(first[field])
    },
  )

  it.each(['user-1', null])('made by hand in the documented format is read (user %s)', async (userId) => {
    writeByHand(userId, { a: 1 })
    expect(await start().read(userId)).toEqual({ a: 1 })
  })

  it('runs reads and writes in the order of their calls', async () => {
    const file = start()
    const results = [file.write('u', 1), file.read('u'), file.write('u', 2), file.read('u'), file.remove('u')]
    expect(await Promise.all(results)).toEqual([undefined, 1, undefined, 2, undefined])
    expect(readdirSync(folder)).toEqual([])
    await file.write('u', 3)
    expect(await start().read('u')).toBe(3)
  })

  it('asks the keychain only through its owner, and once for each user in turn', async () => {
    await start().write('u', 1)
    const calls = vi.fn()
    const file = start((call) => {
      calls()
      return call()
    })
    await file.read('u')
    await file.write('u', 2)
    expect(calls).toHaveBeenCalledTimes(1)
    await file.write('v', 1)
    await file.read('u')
    expect(calls).toHaveBeenCalledTimes(3)
  })
})

describe('data that can’t be read is set aside and counts as missing:', () => {
  const damages: [string, () => void][] = [
    [
      'its key is missing',
      () => {
        for (const extension of keyExtensions) rmSync(pathOf('u', extension))
      },
    ],
    ['the data file is cut off', () => writeFileSync(pathOf('u', 'enc'), '{"v":1,')],
    [
      'it was written for another user',
      () => {
        // With its key, so that only the user tells them apart.
        for (const extension of [...keyExtensions, 'enc'])
          copyFileSync(pathOf('other', extension), pathOf('u', extension))
      },
    ],
    [
      'its tag is shortened',
      () => {
        const { tag } = writeByHand('u', 1)
        writeByHand('u', 1, { tag: tag.subarray(0, 4).toString('base64') })
      },
    ],
  ]
  it.each(damages)('%s', async (_, damage) => {
    await start().write('u', 'value')
    await start().write('other', 'value')
    damage()
    expect(await start().read('u')).toBeNull()
    expect(asideFiles()).toHaveLength(1)
    expect(existsSync(pathOf('u', 'enc'))).toBe(false)
    expect(logged.error).toHaveBeenCalledOnce()
  })
})

describe('a key', () => {
  it.each(keyExtensions)('that is damaged in its file .%s is mended by its other copy', async (extension) => {
    await start().write('u', 'value')
    const [whole] = keyExtensions.map((copy) => readFileSync(pathOf('u', copy), 'utf8'))
    const damages = [() => '{"v":1,', () => whole?.replace(/"dek":"..../, '"dek":"AAAA') ?? '']
    for (const damage of damages) {
      writeFileSync(pathOf('u', extension), damage())
      expect(await start().read('u')).toBe('value')
      expect(readFileSync(pathOf('u', extension), 'utf8')).toBe(whole)
    }
  })

  it('that can’t be had now is never replaced, and neither is what it opens', async () => {
    await start().write('u', 1)
    encryption.isAvailable = false
    await expect(start().read('u')).rejects.toThrow('unavailable')
    await expect(start().write('u', 2)).rejects.toThrow('unavailable')
    encryption.isAvailable = true
    expect(await start().read('u')).toBe(1)
  })

  it('that is damaged beyond repair makes way for a new one', async () => {
    for (const extension of keyExtensions) writeFileSync(pathOf('u', extension), 'damaged')
    await start().write('u', 1)
    expect(await start().read('u')).toBe(1)
  })
})

it('without the OS encryption a new key is stored as it is, with a warning', async () => {
  encryption.isAvailable = false
  await start().write('u', 1)
  expect(recordOf('u', 'key')).toEqual({ v: 1, wrapped: false, dek: expect.stringMatching(/^.{44}$/) })
  expect(logged.warn).toHaveBeenCalledOnce()
  encryption.isAvailable = true
  expect(await start().read('u')).toBe(1)
})

it('the keychain is explained before its first question, once for each key file', async () => {
  const calls: string[] = []
  const startExplaining = () =>
    new EncryptedUserJsonFile({
      baseDir: folder,
      namespace: 'projects',
      encryption,
      runKeychainCall(call) {
        calls.push('keychain')
        return call()
      },
      explainKeychain: async () => calls.push('explained'),
    })
  // Its key comes from a time without explanations.
  await start().write('old', 1)
  await startExplaining().read('old')
  await startExplaining().write('new', 1)
  expect(calls).toEqual(['explained', 'keychain', 'explained', 'keychain'])
  for (const userId of ['old', 'new']) {
    expect(recordOf(userId, 'key')).toMatchObject({ wrapped: true, keychainAccessExplained: true })
    expect(await startExplaining().read(userId)).toBe(1)
  }
  expect(calls.slice(4)).toEqual(['keychain', 'keychain'])
})
