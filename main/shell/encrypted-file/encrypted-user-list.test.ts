import { mkdtempSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userBucket } from '#main/node'
import { FakeEncryption } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { EncryptedUserJsonFile, EncryptedUserList, EncryptedUserRecords } from './index.ts'

interface Task {
  readonly id: string
  readonly userId?: string
  readonly createdAt: number
  readonly state?: string
}

let folder: string
const encryption = new FakeEncryption()
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-list-'))
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
})
afterEach(() => {
  vi.restoreAllMocks()
  return removeFolder(folder)
})

const parts = () => ({ baseDir: folder, namespace: 'tasks', encryption })
/** Another one stands for a restart. */
const start = (userId: string | null, settle?: (item: Task) => Task | null) => {
  const list = new EncryptedUserList<Task>({ ...parts(), settle })
  list.setUser(userId)
  return list
}
let time = 0
const add = (list: EncryptedUserList<Task>, id: string) => list.change(id, () => ({ id, createdAt: time++ }))
const finish = (list: EncryptedUserList<Task>, id: string) =>
  list.note((task) => (task.id === id ? { ...task, state: 'done' } : task))
const idsOf = async (list: EncryptedUserList<Task>) => (await list.read()).map(({ id }) => id)
/** The next write fails, after others have been asked for. */
const failOnce = () =>
  vi.spyOn(EncryptedUserRecords.prototype, 'write').mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5))
    throw new Error('ENOSPC')
  })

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

it('has no change that could not be stored, whatever came after it', async () => {
  const list = start('anna')
  await add(list, 'letter')
  failOnce()
  const changes = [add(list, 'call'), add(list, 'invoice'), list.change('letter', () => null)]
  const results = await Promise.allSettled(changes)
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled'])
  for (const one of [list, start('anna')]) expect(await idsOf(one)).toEqual(['invoice'])
})

it('keeps in memory what has happened, and stores it as soon as that is possible', async () => {
  const list = start('anna')
  await add(list, 'letter')
  failOnce()
  expect(await finish(list, 'letter')).toBe(true)
  expect(await list.read()).toMatchObject([{ state: 'done' }])
  expect(await start('anna').read()).not.toMatchObject([{ state: 'done' }])
  expect(await finish(list, 'unknown')).toBe(false)
  expect(await start('anna').read()).toMatchObject([{ state: 'done' }])
})

it.each([
  ['cut in half', (path: string) => truncateSync(path, readFileSync(path).length / 2)],
  ['emptied', (path: string) => truncateSync(path, 0)],
])('a file that is %s costs only what is in it, also after further changes', async (_damage, damage) => {
  for (const id of ['1', '2', '3']) await add(start('anna'), id)
  const records = join(folder, userBucket('anna'))
  damage(join(records, readdirSync(records)[0] ?? ''))
  const list = start('anna')
  expect(await list.read()).toHaveLength(2)
  await add(list, '4')
  expect(await start('anna').read()).toHaveLength(3)
})

it('takes over the one file of a former version, also when the disk is full', async () => {
  const tasks = ['3', '2', '1'].map((id) => ({ id, createdAt: Number(id) }))
  await new EncryptedUserJsonFile(parts()).write('anna', tasks)
  await new EncryptedUserJsonFile(parts()).write(null, [{ id: '0', createdAt: 0 }])
  failOnce()
  const list = start('anna')
  expect(await idsOf(list)).toEqual(['3', '2', '1', '0'])
  await list.change('2', () => null)
  expect(await idsOf(start('anna'))).toEqual(['3', '1', '0'])
  expect(readdirSync(folder).filter((name) => name.endsWith('.enc'))).toEqual([])
})

it('gives what was made before signing in to who signs in', async () => {
  await add(start(null), 'draft')
  await add(start('anna'), 'letter')
  expect(await start('anna').read()).toMatchObject([{ id: 'letter' }, { id: 'draft', userId: 'anna' }])
  expect(await idsOf(start(null))).toEqual([])
})

it('gives it to one of two who sign in right after each other', async () => {
  const list = start(null)
  const change = add(list, 'draft')
  await change
  list.setUser('anna')
  const first = list.read()
  list.setUser('ben')
  await Promise.all([first, list.read()])
  const owners = await Promise.all(['anna', 'ben'].map((userId) => idsOf(start(userId))))
  expect(owners.flat()).toEqual(['draft'])
})

it('waits for what was made before signing in until its key can be had', async () => {
  await add(start('anna'), 'letter')
  await add(start(null), 'draft')
  const path = join(folder, `${userBucket(null)}.key`)
  const keys = [path, `${path}.copy`].map((file) => [file, readFileSync(file)] as const)
  for (const [file] of keys) writeFileSync(file, JSON.stringify({ v: 1, wrapped: true, dek: 'bG9ja2Vk' }))
  expect(await idsOf(start('anna'))).toEqual(['letter'])
  for (const [file, key] of keys) writeFileSync(file, key)
  expect(await idsOf(start('anna'))).toEqual(['draft', 'letter'])
})

it('stores what had to be put in order, and leaves alone what nobody can use', async () => {
  for (const id of ['letter', 'call']) await add(start('anna'), id)
  const settle = (task: Task) => (task.id === 'call' ? null : { ...task, state: 'interrupted' })
  expect(await idsOf(start('anna', settle))).toEqual(['letter'])
  expect(await start('anna').read()).toMatchObject([{ id: 'call' }, { id: 'letter', state: 'interrupted' }])
})
