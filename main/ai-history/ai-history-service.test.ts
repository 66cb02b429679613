import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { userBucket } from '#main/node'
import { EncryptedUserJsonFile } from '#main/shell/encrypted-file'
import { FakeEncryption } from '#main/shell/testing'
import type { AiHistorySession } from '#shared/ai-history'
import { removeFolder } from '#shared/lib/testing'
import { AiHistoryService } from './ai-history-service.ts'
import { sessionNamed } from './testing.ts'

let folder: string
let file: EncryptedUserJsonFile
let history: AiHistoryService
const onChange = vi.fn()
const logged = { error: vi.spyOn(console, 'error'), warn: vi.spyOn(console, 'warn') }

/** Builds the service as a start of the application does; a second call stands for a restart. */
const start = (userId: string | null, retentionLimit = 200) => {
  file = new EncryptedUserJsonFile(folder, 'ai-history', new FakeEncryption(), undefined, { version: 2 })
  history = new AiHistoryService({ file, retentionLimit, onChange })
  history.setUser(userId)
}
const titles = async () => (await history.ensureLoaded()).map(({ title }) => title)
const pathOf = (userId: string | null, extension: string) =>
  join(folder, `${userBucket(userId)}.${extension}`)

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
    for (const name of readdirSync(folder))
      expect(readFileSync(join(folder, name), 'utf8')).not.toMatch(/secret|\banna\b/)
  })

  it('is never seen by the next user, however the two change', async () => {
    const tasks: Promise<unknown>[] = [history.addSession(sessionNamed('of anna'))]
    history.setUser('ben')
    expect(history.getPage({ offset: 0, limit: 20 }).items).toEqual([])
    tasks.push(history.addSession(sessionNamed('of ben')))
    // Finished only after she had left.
    tasks.push(
      history.addSession(sessionNamed('late', { metadata: { schemaVersion: 1, userId: 'anna' } })),
      history.renameSession('of anna', 'of nobody'),
    )
    history.setUser('anna')
    tasks.push(history.addSession(sessionNamed('again')))
    history.setUser('ben')
    await Promise.all(tasks)
    expect(await titles()).toEqual(['of ben'])
    history.setUser('anna')
    expect(await titles()).toEqual(['again', 'late', 'of anna'])
    start('ben')
    expect(await titles()).toEqual(['of ben'])
    start('anna')
    expect(await titles()).toEqual(['again', 'late', 'of anna'])
  })

  it.each(['{"v":2,', 'damaged', ''])(
    'starts anew when its file holds %j, and keeps that file',
    async (damage) => {
      await history.addSession(sessionNamed('old'))
      writeFileSync(pathOf('anna', 'enc'), damage)
      start('anna')
      expect(await titles()).toEqual([])
      await history.addSession(sessionNamed('new'))
      start('anna')
      expect(await titles()).toEqual(['new'])
      const aside = readdirSync(folder).find((name) => name.includes('.enc.unreadable-')) ?? ''
      expect(readFileSync(join(folder, aside), 'utf8')).toBe(damage)
    },
  )

  it.each([{ not: 'a list' }, [null, 1, { id: 'x' }, sessionNamed('whole')]])(
    'does without damaged entries: %j',
    async (stored) => {
      await file.write('anna', stored)
      start('anna')
      await history.ensureLoaded()
      expect(history.getPage({ offset: 0, limit: 20 }).total).toBe(Array.isArray(stored) ? 1 : 0)
    },
  )

  it('keeps a change in memory when it can’t be saved, and saves it with the next one', async () => {
    vi.spyOn(file, 'write').mockRejectedValueOnce(new Error('ENOSPC'))
    await history.addSession(sessionNamed('first'))
    expect(logged.error).toHaveBeenCalledOnce()
    expect(await titles()).toEqual(['first'])
    await history.addSession(sessionNamed('second'))
    start('anna')
    expect(await titles()).toEqual(['second', 'first'])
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
    expect(readdirSync(folder).filter((name) => name.startsWith('anonymous'))).toEqual([])
    history.setUser('ben')
    expect(await titles()).toEqual([])
    history.setUser(null)
    expect(await titles()).toEqual([])
  })

  it('stays where it is until it is safe with the user', async () => {
    vi.spyOn(file, 'write').mockRejectedValueOnce(new Error('ENOSPC'))
    history.setUser('anna')
    await history.ensureLoaded()
    start('anna')
    expect(await titles()).toEqual(['3', '2', '1'])
  })

  it('leaves what an interrupted start had handed over already', async () => {
    const anonymous = readFileSync(pathOf(null, 'enc'))
    const key = readFileSync(pathOf(null, 'key'))
    history.setUser('anna')
    await history.ensureLoaded()
    writeFileSync(pathOf(null, 'enc'), anonymous)
    writeFileSync(pathOf(null, 'key'), key)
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

  it.each([
    [50, 50],
    [50.9, 50],
    [0, 80],
    [Number.NaN, 80],
    [500, 80],
  ])('%d leaves %d of 80', async (limit, left) => {
    await file.write(
      'anna',
      Array.from({ length: 80 }, (_, index) => sessionNamed(String(index))),
    )
    await history.ensureLoaded()
    await history.setRetentionLimit(limit)
    start('anna')
    expect(await titles()).toHaveLength(left)
    expect((await titles())[0]).toBe('0')
  })

  it('changes nothing before the list is loaded', async () => {
    await file.write('anna', [sessionNamed('2'), sessionNamed('1')])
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
