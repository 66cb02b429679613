import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { userBucket } from '#main/node'
import { EncryptedUserJsonFile, EncryptedUserRecords } from '#main/shell/encrypted-file'
import { FakeClock, FakeEncryption } from '#main/shell/testing'
import type { AiHistorySession } from '#shared/ai-history'
import { removeFolder } from '#shared/lib/testing'
import { AiHistoryService } from './ai-history-service.ts'
import { sessionNamed } from './testing.ts'

let folder: string
let records: EncryptedUserRecords
let history: AiHistoryService
const clock = new FakeClock()
const onChange = vi.fn()
const logged = { error: vi.spyOn(console, 'error'), warn: vi.spyOn(console, 'warn') }

const fileParts = () => ({
  baseDir: folder,
  namespace: 'ai-history',
  encryption: new FakeEncryption(),
})
/** Builds the service as a start of the application does; a second call stands for a restart. */
const start = (userId: string | null, retentionLimit = 200) => {
  records = new EncryptedUserRecords(fileParts())
  history = new AiHistoryService({ records, retentionLimit, onChange, clock })
  history.setUser(userId)
}
const titles = async () => (await history.ensureLoaded()).map(({ title }) => title)
/** All files that hold something of the history. */
const files = () =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
const filesOf = (userId: string | null) => files().filter((path) => path.includes(userBucket(userId)))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-history-'))
  for (const spy of [onChange, ...Object.values(logged)]) spy.mockReset()
  start('anna')
})
afterEach(() => removeFolder(folder))

describe('the history of a user', () => {
  it('is there after a restart, newest first, and nobody can read it on disk', async () => {
    await history.addSession(sessionNamed('secret 1'))
    await history.addSession(sessionNamed('secret 2'))
    start('anna')
    expect(await titles()).toEqual(['secret 2', 'secret 1'])
    for (const path of files()) expect(readFileSync(path, 'utf8')).not.toMatch(/secret|\banna\b/)
  })

  it('is never seen by the next user, however the two change', async () => {
    const tasks: Promise<unknown>[] = [history.addSession(sessionNamed('anna 1'))]
    history.setUser('ben')
    expect(history.getPage({ offset: 0, limit: 20 }).items).toEqual([])
    tasks.push(history.addSession(sessionNamed('of ben')))
    // Finished only after she had left.
    tasks.push(
      history.addSession(sessionNamed('anna 2', { metadata: { schemaVersion: 1, userId: 'anna' } })),
      history.renameSession('anna 1', 'of nobody'),
    )
    history.setUser('anna')
    tasks.push(history.addSession(sessionNamed('anna 3')))
    history.setUser('ben')
    await Promise.all(tasks)
    expect(await titles()).toEqual(['of ben'])
    history.setUser('anna')
    expect(await titles()).toEqual(['anna 3', 'anna 2', 'anna 1'])
    start('ben')
    expect(await titles()).toEqual(['of ben'])
    start('anna')
    expect(await titles()).toEqual(['anna 3', 'anna 2', 'anna 1'])
  })

  it('is taken over from former versions, which kept it in one file', async () => {
    const stored = [null, 1, { id: 'x' }, sessionNamed('2'), sessionNamed('1')]
    await new EncryptedUserJsonFile(fileParts()).write('anna', stored)
    expect(await titles()).toEqual(['2', '1'])
    await history.deleteSession('2')
    start('anna')
    expect(await titles()).toEqual(['1'])
  })

  it('keeps a change in memory when it can’t be saved, and saves it with the next one', async () => {
    vi.spyOn(records, 'write').mockRejectedValueOnce(new Error('ENOSPC'))
    await history.addSession(sessionNamed('first'))
    expect(logged.error).toHaveBeenCalledOnce()
    expect(await titles()).toEqual(['first'])
    expect(history.unstoredSessionIds).toEqual((await history.ensureLoaded()).map(({ id }) => id))
    onChange.mockReset()
    await history.addSession(sessionNamed('second'))
    // It came, and the one before it is stored now.
    expect([history.unstoredSessionIds, onChange.mock.calls.length]).toEqual([[], 2])
    start('anna')
    expect(await titles()).toEqual(['second', 'first'])
  })

  it.each([
    ['after a while', () => clock.pass(60_000)],
    ['when the application ends', () => history.isSaving && history.saved()],
  ])('saves %s what had no room before, also when its user has left', async (_when, pass) => {
    vi.spyOn(records, 'write').mockRejectedValueOnce(new Error('ENOSPC'))
    await history.addSession(sessionNamed('first'))
    history.setUser('ben')
    await pass()
    await expect.poll(() => history.isSaving).toBe(false)
    start('anna')
    expect(await titles()).toEqual(['first'])
  })

  it.each<[string, 'remove' | 'clear', () => Promise<unknown>]>([
    ['a session is deleted', 'remove', () => history.deleteSessions(['1'])],
    ['it is cleared', 'clear', () => history.clearAll()],
  ])('stays in sight when %s and the disk doesn’t let go of it', async (_what, call, erase) => {
    await history.addSession(sessionNamed('1'))
    vi.spyOn(records, call).mockRejectedValueOnce(new Error('EBUSY'))
    await expect(erase()).rejects.toThrow('EBUSY')
    expect(await titles()).toEqual(['1'])
    await erase()
    expect(await titles()).toEqual([])
    start('anna')
    expect(await titles()).toEqual([])
  })

  it('writes only what has changed', async () => {
    for (const id of ['1', '2', '3']) await history.addSession(sessionNamed(id))
    const write = vi.spyOn(records, 'write')
    await history.renameSession('2', 'Two')
    expect(write.mock.calls.map(([, { id }]) => id)).toEqual(['2'])
  })
})

describe('what was made while nobody was signed in', () => {
  beforeEach(async () => {
    start(null)
    for (const id of ['1', '2', '3']) await history.addSession(sessionNamed(id))
  })

  it('goes to the user who signs in next, and to nobody else', async () => {
    history.setUser('anna')
    expect(await titles()).toEqual(['3', '2', '1'])
    expect(history.getSession('1')?.metadata.userId).toBe('anna')
    expect(filesOf(null)).toEqual([])
    history.setUser('ben')
    expect(await titles()).toEqual([])
    history.setUser(null)
    expect(await titles()).toEqual([])
  })

  it('stays where it is until it is safe with the user', async () => {
    vi.spyOn(records, 'write').mockRejectedValueOnce(new Error('ENOSPC'))
    history.setUser('anna')
    await history.ensureLoaded()
    start('anna')
    expect(await titles()).toEqual(['3', '2', '1'])
  })

  it('leaves what an interrupted start had handed over already', async () => {
    const former = filesOf(null).map((path) => [path, readFileSync(path)] as const)
    history.setUser('anna')
    await history.ensureLoaded()
    mkdirSync(join(folder, userBucket(null)), { recursive: true })
    for (const [path, content] of former) writeFileSync(path, content)
    start('anna')
    expect(await titles()).toEqual(['3', '2', '1'])
    history.setUser('ben')
    expect(await titles()).toEqual([])
  })
})

describe('the limit', () => {
  const favorite = { favorite: true }

  it('drops the oldest but never a favourite', async () => {
    start('anna', 2)
    for (const id of ['1', '2']) await history.addSession(sessionNamed(id))
    await history.setFavorite('1', true)
    for (const id of ['3', '4']) await history.addSession(sessionNamed(id))
    expect(await titles()).toEqual(['4', '3', '1'])
    await history.upsertSession(sessionNamed('5', favorite))
    expect(await titles()).toEqual(['5', '4', '3', '1'])
  })

  it('keeps an old conversation that goes on, and whatever follows in it', async () => {
    for (let id = 100; id < 300; id++) await records.write('anna', sessionNamed(String(id)))
    await history.ensureLoaded()
    await history.updateSession(sessionNamed('100', { title: 'goes on' }))
    await history.addSession(sessionNamed('300'))
    expect([(await titles()).length, history.existingSessionIds(['100', '101', '102'])]).toEqual([
      200,
      ['100', '102'],
    ])

    // A run may go on with one that was dropped meanwhile, but not with one that was deleted.
    await history.updateSession(sessionNamed('101', { title: 'goes on, too' }))
    await history.deleteSession('300')
    await history.updateSession(sessionNamed('300'))
    start('anna')
    expect((await titles()).slice(-3)).toEqual(['103', 'goes on, too', 'goes on'])
  })

  it.each([
    [50, 50],
    [50.9, 50],
    [0, 80],
    [Number.NaN, 80],
    [500, 80],
  ])('%d leaves %d of 80', async (limit, left) => {
    for (let id = 10; id < 90; id++) await records.write('anna', sessionNamed(String(id)))
    await history.ensureLoaded()
    await history.setRetentionLimit(limit)
    start('anna')
    expect(await titles()).toHaveLength(left)
    expect((await titles())[0]).toBe('89')
  })

  it('changes nothing before the list is loaded', async () => {
    for (const id of ['2', '1']) await records.write('anna', sessionNamed(id))
    await history.setRetentionLimit(1)
    expect(await titles()).toEqual(['2', '1'])
    await history.addSession(sessionNamed('3'))
    expect(await titles()).toEqual(['3'])
  })
})

it('a run that is saved again keeps its place, its star and the later time of viewing', async () => {
  const viewedAt = (lastViewedAt: string) => ({ lastViewedAt })
  await history.addSession(sessionNamed('run', { favorite: true, ...viewedAt('2026-01-02') }))
  await history.addSession(sessionNamed('newer'))
  await history.upsertSession(sessionNamed('run', { title: 'renamed', ...viewedAt('2026-01-01') }))
  expect(await titles()).toEqual(['newer', 'renamed'])
  expect(history.getSession('run')).toMatchObject({ favorite: true, lastViewedAt: '2026-01-02' })
  await history.updateSession(sessionNamed('unknown'))
  expect(history.existingSessionIds(['unknown', 'run', 'newer'])).toEqual(['run', 'newer'])
})

it('a result of a project is news until it was seen', async () => {
  const run = (id: string, changes: Partial<AiHistorySession> = {}) =>
    sessionNamed(id, {
      metadata: { schemaVersion: 1, projectId: 'p' },
      lastResultAt: '2026-01-02',
      ...changes,
    })
  await history.addSession(run('seen', { lastViewedAt: '2026-01-03' }))
  await history.addSession(run('new'))
  await history.addSession(sessionNamed('no project', { lastResultAt: '2026-01-02' }))
  const stats = { chatCount: 2, lastChatAt: run('seen').updatedAt }
  expect(history.getProjectStats()).toEqual({ p: { ...stats, unreadCount: 1 } })
  expect(await history.markProjectViewed('p')).toBe(true)
  expect(await history.markProjectViewed('p')).toBe(false)
  expect(await history.markViewed('new')).toBe(false)
  expect(history.getProjectStats()).toEqual({ p: { ...stats, unreadCount: 0 } })
})

it('one is renamed, several are deleted, and each change is told', async () => {
  for (const id of ['1', '2', '3']) await history.addSession(sessionNamed(id))
  onChange.mockReset()
  await history.renameSession('1', '  One  ')
  await history.renameSession('2', '   ')
  await history.deleteSessions(['2', '3', 'unknown'])
  expect(await titles()).toEqual(['One'])
  expect([...history.toJsonl()].join('')).toBe(JSON.stringify(history.getSession('1')))
  expect(onChange).toHaveBeenCalledTimes(2)
  await history.clearAll()
  start('anna')
  expect(await titles()).toEqual([])
})
