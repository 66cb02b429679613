// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { followProfileChanges, useProfilesStore } from '#renderer/controls/profiles'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { followFavorites, persistFavorites, requestPanelFavorites } from './index.ts'

const macros = [
  { id: 'a', name: 'A', commands: ['a'], events: [{ eventType: 'KeyPress', keys: ['a'] }] },
  { id: 'b', name: 'B', commands: ['b'], events: [{ eventType: 'KeyPress', keys: ['b'] }], isFavorite: true },
] as UserDeviceProfile['configuration']['macros']
const writing = sampleProfile('Writing', { configuration: { macros }, defaultLocale: 'en-us' })
const music = sampleProfile('Music', { configuration: { macros }, isPublic: true })

let main: FakeBridge
let cloud: FakeCloud
let ends: (() => void)[]
const saves = () => cloud.callsOf(profileEndpoints.updateProfile).map(({ content }) => content)
const starsOf = (profile: Pick<UserDeviceProfile, 'configuration'> | undefined) =>
  profile?.configuration.macros.filter(({ isFavorite }) => isFavorite).map(({ id }) => id)

beforeEach(() => {
  vi.useFakeTimers()
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  useProfilesStore.getState().clearProfiles()
  useCurrentUserStore.setState({ signalRConnected: true })
  useProfilesStore.getState().addProfile(writing)
  useProfilesStore.getState().setDefaultProfiles([music])
  cloud = new FakeCloud()
    .answer(profileEndpoints.getDeviceProfiles, () => [...useProfilesStore.getState().profiles])
    .answer(profileEndpoints.updateProfile, ({ content, params }) => ({ ...content, id: params.profileId }))
  ends = [followProfileChanges(), followFavorites()]
})
afterEach(() => {
  for (const end of ends) end()
  vi.useRealTimers()
})

test('only what changes stars of an own profile is sent', async () => {
  expect(await persistFavorites('writing', { a: false, b: true, gone: true })).toBe(true)
  expect(await persistFavorites('music', { a: true })).toBe(false)
  expect(await persistFavorites('unknown', { a: true })).toBe(false)
  expect(saves()).toEqual([])
  expect(await persistFavorites('writing', { a: true, b: false })).toBe(true)
  expect(starsOf(useProfilesStore.getState().profiles[0])).toEqual(['a'])
  expect(starsOf(writing)).toEqual(['b'])
})

test('a star takes back nothing that this window has not heard of yet', async () => {
  const renamed = macros.map((macro) => ({ ...macro, name: `${macro.name} 2`, isFavorite: false }))
  cloud.answer(profileEndpoints.getDeviceProfiles, [{ ...writing, configuration: { macros: renamed } }])
  await persistFavorites('writing', { a: true, b: true })
  expect(saves()[0]?.configuration.macros).toMatchObject([
    { name: 'A 2', isFavorite: true },
    { name: 'B 2', isFavorite: false },
  ])
})

test('a star waits while nobody knows what another device has saved', async () => {
  cloud.answer(profileEndpoints.getDeviceProfiles, ApiResult.NoResponse())
  expect(await persistFavorites('writing', { a: true })).toBe(false)
  expect(saves()).toEqual([])
})

test('several stars are one save, which is tried again while the cloud is away', async () => {
  const star = (favorites: Record<string, boolean>) =>
    main.emit('controls-favorites', { requestId: null, profileId: 'writing', favorites, dirty: true })
  cloud.answer(profileEndpoints.updateProfile, ApiResult.NoResponse())
  star({ a: true, b: true })
  await vi.advanceTimersByTimeAsync(900)
  star({ a: true, b: false })
  await vi.advanceTimersByTimeAsync(1100)
  expect(saves().map(starsOf)).toEqual([['a']])
  cloud.answer(profileEndpoints.updateProfile, ({ content }) => ({ ...content, id: 'writing' }))
  await vi.advanceTimersByTimeAsync(120_000)
  expect(saves()).toHaveLength(2)
})

test('a star that is set while an editor saves keeps what was edited', async () => {
  cloud.answer(profileEndpoints.updateProfile, async ({ content }) => {
    await new Promise((resolve) => setTimeout(resolve, 8000))
    return { ...content, id: 'writing' }
  })
  const editor = useEditProfileStore.getState()
  editor.updateProfileState(writing)
  editor.updateName('Letters')
  void editor.saveChanges()
  const star = persistFavorites('writing', { a: true })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await star).toBe(true)
  expect(saves().map(({ name }) => name)).toEqual(['Letters', 'Letters'])
  expect(starsOf(saves()[1])).toEqual(['a', 'b'])
})

test('each question to the panel gets its own answer, and none in time means no stars', async () => {
  const [first, second] = [requestPanelFavorites(), requestPanelFavorites()]
  const [, requestId] = main.sent.map(({ args }) => args[0])
  const answer = { profileId: 'writing', favorites: { a: true }, dirty: true }
  main.emit('controls-favorites', { requestId, ...answer })
  expect(await second).toEqual(answer)
  await vi.advanceTimersByTimeAsync(2000)
  expect(await first).toEqual({ profileId: null, favorites: {}, dirty: false })
})
