import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { userBucket } from '#main/node'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { EncryptedUserList } from './index.ts'

interface Task {
  readonly id: string
  readonly userId?: string
  readonly isRunning?: boolean
}

let folder: string
const encryption = new FakeEncryption()
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-list-'))
})
afterEach(() => removeFolder(folder))

const start = (userId: string | null, settle?: (items: readonly Task[]) => readonly Task[]) => {
  const list = new EncryptedUserList<Task>({ baseDir: folder, namespace: 'tasks', encryption, settle })
  list.setUser(userId)
  return list
}
const add = (list: EncryptedUserList<Task>, id: string) =>
  list.change((items) => [[{ id }, ...items], undefined])
const idsOf = async (list: EncryptedUserList<Task>) => (await list.read()).map(({ id }) => id)

it('keeps each user’s list apart, and over a restart', async () => {
  const list = start('anna')
  await Promise.all([add(list, 'letter'), add(list, 'call')])
  list.setUser('ben')
  expect(await idsOf(list)).toEqual([])
  await add(list, 'invoice')
  expect(await idsOf(start('anna'))).toEqual(['call', 'letter'])
  expect(await idsOf(start('ben'))).toEqual(['invoice'])
})

it('never writes a change into the list of the user who comes next', async () => {
  await add(start('ben'), 'invoice')
  const list = start('anna')
  const change = add(list, 'letter')
  list.setUser('ben')
  await expect(change).rejects.toThrow('Another user')
  expect(await idsOf(list)).toEqual(['invoice'])
})

it('gives what was made before signing in to who signs in', async () => {
  await add(start(null), 'draft')
  await add(start('anna'), 'letter')
  expect(await start('anna').read()).toEqual([{ id: 'letter' }, { id: 'draft', userId: 'anna' }])
  expect(existsSync(join(folder, `${userBucket(null)}.enc`))).toBe(false)
})

it('waits for what was made before signing in until its key can be had', async () => {
  await add(start('anna'), 'letter')
  await add(start(null), 'draft')
  const path = join(folder, `${userBucket(null)}.key`)
  const keys = [path, `${path}.copy`].map((file) => [file, readFileSync(file)] as const)
  for (const [file] of keys) writeFileSync(file, JSON.stringify({ v: 1, wrapped: true, dek: 'bG9ja2Vk' }))
  expect(await idsOf(start('anna'))).toEqual(['letter'])
  for (const [file, key] of keys) writeFileSync(file, key)
  expect(await idsOf(start('anna'))).toEqual(['letter', 'draft'])
})

it('stores what had to be put in order', async () => {
  await start('anna').change(() => [[{ id: 'call', isRunning: true }], undefined])
  const end = (items: readonly Task[]) => items.map((item) => ({ ...item, isRunning: false }))
  await start('anna', end).read()
  expect(await start('anna').read()).toEqual([{ id: 'call', isRunning: false }])
})
