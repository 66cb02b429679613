import { existsSync, mkdtempSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import fs from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userBucket } from '#main/node'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { EncryptedUserJsonFile, EncryptedUserRecords } from './index.ts'

let folder: string
let encryption: FakeEncryption

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-records-'))
  encryption = new FakeEncryption()
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
})
afterEach(() => {
  vi.restoreAllMocks()
  removeFolder(folder)
})

const parts = () => ({ baseDir: folder, namespace: 'letters', encryption })
/** Another one stands for a restart. */
const start = () => new EncryptedUserRecords(parts())
const readTexts = async (records = start()) =>
  (await records.read('anna')).map((record) => (record as { text?: string }).text).sort()
const record = (id: string, text = id) => ({ id, text })
const bucket = userBucket('anna')
const filesOfRecords = () => readdirSync(join(folder, bucket)).map((name) => join(folder, bucket, name))
const writeFormer = (...ids: string[]) =>
  new EncryptedUserJsonFile(parts()).write(
    'anna',
    ids.map((id) => record(id)),
  )
/** Leaves room on the disk for some more records. */
const fillDisk = (room: number) => {
  const rename = fs.rename.bind(fs)
  let left = room
  return vi.spyOn(fs, 'rename').mockImplementation(async (from, to) => {
    if (String(to).includes(join(bucket, '/')) && left-- <= 0)
      throw Object.assign(new Error('No space left'), { code: 'ENOSPC' })
    await rename(from, to)
  })
}

it('records are changed and deleted one by one, and each user has their own', async () => {
  const records = start()
  for (const id of ['1', '2', '../3']) await records.write('anna', record(id))
  await records.write('ben', record('1', 'of ben'))
  const [before] = filesOfRecords().map((path) => readFileSync(path, 'utf8'))
  await records.write('anna', record('2', 'changed'))
  await records.remove('anna', ['1', 'unknown'])
  expect(await readTexts()).toEqual(['../3', 'changed'])
  expect(filesOfRecords()).toHaveLength(2)
  expect(before).not.toContain('text')
  await records.clear('anna')
  expect(await readTexts()).toEqual([])
  expect(await start().read('ben')).toEqual([record('1', 'of ben')])
})

it.each([
  ['cut in half', (path: string) => truncateSync(path, readFileSync(path).length / 2)],
  ['scratched', (path: string) => writeFileSync(path, readFileSync(path).fill(7, 150, 160))],
  ['emptied', (path: string) => writeFileSync(path, '')],
])('a file that is %s costs only its own record', async (_damage, damage) => {
  for (const id of ['1', '2', '3']) await start().write('anna', record(id))
  damage(filesOfRecords()[1] ?? '')
  expect(await readTexts()).toHaveLength(2)
})

it('a deleted record leaves nothing, also where a write of it was cut off', async () => {
  const records = start()
  await records.write('anna', record('1'))
  for (const path of filesOfRecords()) writeFileSync(`${path}.tmp`, readFileSync(path))
  await records.remove('anna', ['1'])
  expect(filesOfRecords()).toEqual([])
})

it('nothing is lost when the system doesn’t open the key for once', async () => {
  await start().write('anna', record('1'))
  await writeFormer('2')
  encryption.isAvailable = false
  await expect(readTexts()).rejects.toThrow('unavailable')
  encryption.isAvailable = true
  expect(await readTexts()).toEqual(['1', '2'])
})

it('the one file of a former version is taken apart, and goes once that is done', async () => {
  await writeFormer('1', '2', '3')
  const disk = fillDisk(1)
  const records = start()
  expect(await readTexts(records)).toEqual(['1', '2', '3'])
  expect(filesOfRecords()).toHaveLength(1)
  // Otherwise it would come back with the next start.
  await expect(records.remove('anna', ['1'])).rejects.toThrow()
  disk.mockRestore()
  await records.write('anna', record('2', 'changed'))
  await records.remove('anna', ['1'])
  expect(await readTexts()).toEqual(['3', 'changed'])
  expect(existsSync(join(folder, `${bucket}.enc`))).toBe(false)
})

it('what can’t be read any more goes with everything else', async () => {
  await writeFormer('1')
  truncateSync(join(folder, `${bucket}.enc`), 100)
  await start().write('anna', record('2'))
  expect(await readTexts()).toEqual(['2'])
  expect(readdirSync(folder).filter((name) => name.includes('unreadable'))).toHaveLength(1)
  await start().clear('anna')
  expect(readdirSync(folder)).toEqual([`${bucket}.key`, `${bucket}.key.copy`])
})
