import { mkdirSync, mkdtempSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import fs from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { WebContents } from 'electron'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { FakeClock, FakeEncryption, invokeFromPage } from '#main/shell/testing'
import { localCloudConfig } from '#shared/config'
import type { UserDevice } from '#shared/devices'
import { removeFolder } from '#shared/lib/testing'
import { createLocalStores, JsonStore, KeptTokensFile, registerSessionRequests, TokenSeal } from './index.ts'

let parent: string
let folder: string
let encryption: FakeEncryption
const client = { overrideToken: vi.fn() }

beforeEach(() => {
  parent = mkdtempSync(join(tmpdir(), 'norvanta-stores-'))
  folder = join(parent, 'documents')
  encryption = new FakeEncryption()
})
afterEach(() => {
  vi.restoreAllMocks()
  removeFolder(parent)
})

/** What a start of the application builds; its second call stands for a restart. */
const start = () => {
  const store = new JsonStore(folder)
  return { store, ...createLocalStores(store, new TokenSeal(encryption), client) }
}
const fileOf = (key: string) => join(folder, `${key}.json`)
const contentOf = (key: string) => readFileSync(fileOf(key), 'utf8')

/** The cloud knows fields that no type names. */
const deviceNamed = (id: string): UserDevice & Record<string, unknown> => ({
  id,
  device: { id: `${id}-itself`, name: 'Desk' },
  modifiedDate: '2026-01-05T10:00:00Z',
  someNewField: [1, { deep: true }],
})

const signIn = {
  access_token: 'access-secret',
  refresh_token: 'refresh-secret',
  access_token_expiration: 'Wed Dec 25 2024',
  refresh_token_expiration: 'Wed Jan 25 2025',
  userId: '',
}

it('documents that can’t be removed at a sign-out are never read again, and go when they can', async () => {
  const { store } = start()
  await store.write('userDevices', () => [deviceNamed('d1')])
  const removal = vi.spyOn(fs, 'rm').mockRejectedValue(new Error('EROFS'))
  await expect(store.clear()).rejects.toThrow('EROFS')
  expect(readdirSync(folder)).toHaveLength(1)
  for (const { store } of [start(), start()]) {
    expect(store.readSync('userDevices')).toBeUndefined()
    expect(await store.read('userDevices')).toBeUndefined()
  }
  removal.mockRestore()
  expect(readdirSync(folder)).toHaveLength(1)
  await start().store.read('userDevices')
  expect(readdirSync(parent)).toEqual([])
  await start().store.write('transcriptionHistory', () => [])
  expect(start().store.readSync('transcriptionHistory')).toEqual([])
})

describe('the stores', () => {
  it('bring everything back after a restart, with fields that nobody knows', async () => {
    const first = start()
    const device = deviceNamed('d1')
    first.userDeviceService.data = [device]
    await first.userDeviceService.saveData()
    first.virtualDeviceService.data = { device, token: 'device-secret' }
    await first.virtualDeviceService.saveData()
    first.userAuthDataService.updateAuthInfo(signIn)
    expect(client.overrideToken).toHaveBeenLastCalledWith('access-secret')
    await vi.waitFor(() => contentOf('userAuthData'), 30_000)

    const second = start()
    expect(second.userDeviceService.data).toEqual([])
    expect(await second.userDeviceService.initializeLocalData()).toEqual([device])
    expect(await second.virtualDeviceService.initializeLocalData()).toEqual({
      device,
      token: 'device-secret',
    })
    expect(await second.userAuthDataService.initializeLocalData()).toEqual(signIn)
    expect(await second.deviceProfileService.initializeLocalData()).toEqual([])
  })

  it('keep tokens sealed on disk, and read those that were stored in clear', async () => {
    const { userAuthDataService, virtualDeviceService } = start()
    userAuthDataService.data = signIn
    await userAuthDataService.saveData()
    virtualDeviceService.data = { device: null, token: 'device-secret' }
    await virtualDeviceService.saveData()
    expect(contentOf('userAuthData') + contentOf('userVirtualDevice')).not.toContain('secret')

    writeFileSync(fileOf('userAuthData'), JSON.stringify(signIn))
    expect(await start().userAuthDataService.initializeLocalData()).toEqual(signIn)
  })

  it('never lose the stored list to a change that comes before it was loaded', async () => {
    await start().transcriptionHistoryService.addTranscription({ id: 'old' })
    const { transcriptionHistoryService: history } = start()
    const loading = history.initializeLocalData()
    await Promise.all([history.addTranscription({ id: 'new' }), loading])
    expect(await start().transcriptionHistoryService.initializeLocalData()).toEqual([
      { id: 'new' },
      { id: 'old' },
    ])
  })

  it('keep what replaced a document while it was still loading', async () => {
    const earlier = start().userDeviceService
    earlier.data = [deviceNamed('stale')]
    await earlier.saveData()
    const { userDeviceService } = start()
    const loading = userDeviceService.initializeLocalData()
    userDeviceService.data = [deviceNamed('fresh')]
    expect(await loading).toEqual([deviceNamed('fresh')])
  })

  it('are empty after a sign-out, also when a save was still on its way', async () => {
    const { store, userAuthDataService } = start()
    writeFileSync(join(parent, 'Cookies'), 'of the browser')
    userAuthDataService.updateAuthInfo(signIn)
    void store.clear()
    expect(await store.read('userAuthData')).toBeUndefined()
    expect(readdirSync(parent)).toEqual(['Cookies'])
  })
})

describe('a damaged document', () => {
  it.each([
    ['half of it', '[{"id":"a"'],
    ['another kind of value', '{"id":"a"}'],
    ['records without ids', '[{"text":"a"}]'],
    ['nothing', ''],
  ])('with %s fails its load, is set aside, and the next save works', async (_, content) => {
    await start().transcriptionHistoryService.addTranscription({ id: 'a' })
    writeFileSync(fileOf('transcriptionHistory'), content)
    const { transcriptionHistoryService: history } = start()
    await expect(history.initializeLocalData()).rejects.toThrow()
    expect(history.data).toEqual([])
    const [aside = ''] = readdirSync(folder)
    expect(aside).toMatch(/^transcriptionHistory\.json\.unreadable-\d+$/)
    expect(readFileSync(join(folder, aside), 'utf8')).toBe(content)

    expect(await history.addTranscription({ id: 'b' })).toEqual([{ id: 'b' }])
    expect(await start().transcriptionHistoryService.initializeLocalData()).toEqual([{ id: 'b' }])
  })
})

it('a document that this computer can’t read holds up no change of it', async () => {
  const first = start().virtualDeviceService
  first.data = { device: deviceNamed('old'), token: 'secret' }
  await first.saveData()
  encryption.decryptString = () => {
    throw new Error('Sealed on another computer')
  }
  mkdirSync(fileOf('userDevices'))

  const { virtualDeviceService, userDeviceService } = start()
  await expect(virtualDeviceService.initializeLocalData()).rejects.toThrow()
  await virtualDeviceService.updateData((data) => ({ ...data, device: deviceNamed('new') }))
  expect(virtualDeviceService.data.device?.id).toBe('new')
  expect(contentOf('userVirtualDevice')).toContain('"new"')
  await userDeviceService.updateData((devices) => [...devices, deviceNamed('new')])
  expect(await start().userDeviceService.initializeLocalData()).toEqual([deviceNamed('new')])
})

it('transcriptions are changed by their id only', async () => {
  const { transcriptionHistoryService: history } = start()
  for (const id of ['c', 'b', 'a']) await history.addTranscription({ id, text: id })
  const { ino } = statSync(fileOf('transcriptionHistory'))
  await history.updateTranscription('unknown', { text: 'x' })
  expect(statSync(fileOf('transcriptionHistory')).ino).toBe(ino)

  await history.updateTranscription('b', { text: 'changed' })
  expect(history.getTranscription('b')).toEqual({
    id: 'b',
    text: 'changed',
    modifiedDate: expect.stringMatching(/^\d{4}-\d\d-\d\dT.*Z$/),
  })
  await history.deleteTranscription('a')
  expect((await start().transcriptionHistoryService.initializeLocalData()).map(({ id }) => id)).toEqual([
    'b',
    'c',
  ])
})

it('the tokens of windows are kept beside them, also when the disk was full at first, until the session ends', async () => {
  const clock = new FakeClock()
  const path = join(parent, 'sign-in.json')
  const restart = () => new KeptTokensFile(path, clock)
  vi.spyOn(console, 'error').mockReturnValue()
  const [old, newest] = ['old', 'new'].map((refreshToken) => ({ refreshToken, expiration: '2030' }))
  const file = restart()
  expect(await file.read()).toBeNull()
  file.keep(old ?? null)
  await expect.poll(() => restart().read()).toEqual(old)

  const disk = vi.spyOn(fs, 'rename').mockRejectedValue(new Error('ENOSPC'))
  file.keep(newest ?? null)
  await expect.poll(() => disk.mock.calls.length).toBe(1)
  disk.mockRestore()
  const later = () => clock.pass(60_000).then(() => restart().read())
  await expect.poll(later).toEqual(newest)

  file.keep(null)
  expect(await file.read()).toBeNull()
  await expect.poll(() => restart().read()).toBe('ended')
  writeFileSync(path, '{"refreshToken":5}')
  expect(await restart().read()).toBeNull()
})

it('windows get their refresh token sealed and opened, with the secret for the renewal', async () => {
  const config = localCloudConfig('http://127.0.0.1:1')
  const { clientSecret } = config
  const keptTokens = new KeptTokensFile(join(parent, 'sign-in.json'))
  const mainWindow = {} as WebContents
  registerSessionRequests(new TokenSeal(encryption), config, keptTokens, {
    isMainWindow: (asker) => asker === mainWindow,
    eraseWebStorage: async () => undefined,
  })
  const seal = (token: string) => invokeFromPage('session-seal-refresh-token', [token])
  const open = (token: string) => invokeFromPage('session-open-refresh-token', [token])

  const sealed = await seal('refresh-secret')
  expect(sealed).not.toContain('refresh-secret')
  expect(await seal(sealed)).toBe(sealed)
  expect(await open(sealed)).toEqual({ refreshToken: 'refresh-secret', clientSecret })
  expect(await open('stored in clear')).toEqual({ refreshToken: 'stored in clear', clientSecret })

  writeFileSync(join(parent, 'sign-in.json'), '{"refreshToken":"last","expiration":"2030"}')
  const kept = (asker: WebContents) => invokeFromPage('session-kept-tokens', [], undefined, asker)
  expect([await kept(mainWindow), await kept({} as WebContents)]).toEqual([
    { refreshToken: 'last', expiration: '2030' },
    null,
  ])

  vi.spyOn(console, 'warn').mockReturnValue()
  encryption.isAvailable = false
  expect(await seal('refresh-secret')).toBe('refresh-secret')
})
