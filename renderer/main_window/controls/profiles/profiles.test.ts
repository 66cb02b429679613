// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { FakeBridge, FakeCloud, sampleDevice, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { publish, subscribe } from '#shared/events'
import {
  followProfileChanges,
  useProfileCommands,
  useProfilesStore,
  usePublicProfilesStore,
} from './index.ts'

const own = useProfilesStore.getState()
const catalogue = usePublicProfilesStore.getState()
const namesOf = (profiles: readonly UserDeviceProfile[]) => profiles.map(({ name }) => name)
const programsOf = (...associatedPrograms: string[]) => ({
  configuration: { macros: [], associatedPrograms },
})

let cloud: FakeCloud
let end: () => void
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  own.clearProfiles()
  catalogue.clearProfiles()
  cloud = new FakeCloud()
  end = followProfileChanges()
})
afterEach(() => end())

const published = (count: number, from = 0): UserDeviceProfile[] =>
  Array.from({ length: count }, (_, index) =>
    sampleProfile(`P${index + from}`, { isPublic: true, defaultLocale: 'en-us' }),
  )
const servePages = (total: number) =>
  cloud.answer(profileEndpoints.getPublicProfiles, ({ content: { skip } }) =>
    published(Math.min(25, total - skip), skip),
  )
const queries = () => cloud.callsOf(profileEndpoints.getPublicProfiles).map(({ content }) => content)

test.each([
  [28, 2],
  [25, 2],
  [3, 1],
])('%i default profiles come in %i pages', async (total, pages) => {
  servePages(total)
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  expect(usePublicProfilesStore.getState().defaultProfiles).toHaveLength(total)
  expect(queries()).toHaveLength(pages)
  expect(queries()[0]).toMatchObject({ skip: 0, take: 25, modifiedDate: undefined, platform: 'Windows' })
})

test('later only changes are fetched, unless the language is new or the last fetch broke off', async () => {
  const dateOf = () => localStorage.getItem('PROFILES_LAST_UPDATED_DATE')
  cloud.answer(profileEndpoints.getPublicProfiles, ({ content: { skip } }) =>
    skip === 0 ? published(25) : ApiResult.NoResponse(),
  )
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  expect(usePublicProfilesStore.getState().defaultProfiles).toHaveLength(25)
  expect(dateOf()).toBeNull()

  servePages(2)
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  const date = dateOf()
  expect(queries().at(-1)?.modifiedDate).toBeUndefined()
  cloud.answer(profileEndpoints.getPublicProfiles, [])
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  expect(queries().at(-1)?.modifiedDate).toBe(date)
  expect(dateOf()).toBe(date)
  expect(usePublicProfilesStore.getState().defaultProfiles).toHaveLength(25)
  await catalogue.loadPublicProfiles('fr', 'Windows')
  expect(queries().at(-1)?.modifiedDate).toBeUndefined()
})

test('changes are asked for by the cloud’s clock, since this computer’s may be wrong', async () => {
  const dates = ['2020-01-02T10:00:00Z', '2020-01-03T10:00:00Z', undefined]
  cloud.answer(
    profileEndpoints.getPublicProfiles,
    published(3).map((profile, at) => ({ ...profile, modifiedDate: dates[at] })),
  )
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  expect(queries().at(-1)?.modifiedDate).toBe(dates[1])
})

test('a language that was left again brings no profiles any more', async () => {
  let answerEnglish = () => {}
  const english = new Promise<void>((resolve) => {
    answerEnglish = resolve
  })
  cloud.answer(profileEndpoints.getPublicProfiles, async ({ content: { locale } }) => {
    if (locale === 'en-us') await english
    return [sampleProfile(`In ${locale}`, { isPublic: true, defaultLocale: locale })]
  })
  const overtaken = catalogue.loadPublicProfiles('en-us', 'Windows')
  await catalogue.loadPublicProfiles('fr', 'Windows')
  answerEnglish()
  await overtaken
  expect(namesOf(usePublicProfilesStore.getState().defaultProfiles)).toEqual(['In fr'])
})

test('offline nobody is asked, and what is stored serves', async () => {
  catalogue.saveDefaultProfilesToStorage([
    ...published(1),
    sampleProfile('Français', { defaultLocale: 'fr', isPublic: true }),
    sampleProfile('For all', { isPublic: true }),
    sampleProfile('British', { defaultLocale: 'en-gb', isPublic: true }),
  ])
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  await catalogue.loadPublicProfiles('en-us', 'Windows')
  expect(namesOf(usePublicProfilesStore.getState().defaultProfiles)).toEqual(['British', 'For all', 'P0'])
  expect(queries()).toEqual([])
})

test('own and default profiles stand in one list, and programs find theirs, the newest first', () => {
  own.addProfile(sampleProfile('Old', { ...programsOf(' Word ', ''), modifiedDate: '2030-01-01' }))
  own.addProfile(sampleProfile('New', { ...programsOf('word', 'excel'), modifiedDate: '2030-02-01' }))
  publish('default-profiles-updated', published(1))
  const { allProfiles, associatedProgramsList, associatedProgramsAppNames } = useProfilesStore.getState()
  expect(namesOf(allProfiles)).toEqual(['New', 'Old', 'P0'])
  expect(associatedProgramsAppNames).toEqual(['word', 'excel'])
  expect(associatedProgramsList.get('word')?.map(({ name }) => name)).toEqual(['New', 'Old'])
  own.addProfile(sampleProfile('Old', programsOf('paint')))
  expect(namesOf(useProfilesStore.getState().profiles)).toEqual(['New', 'Old'])
  expect(useProfilesStore.getState().associatedProgramsAppNames).toEqual(['word', 'excel', 'paint'])
})

test('whatever changes in a profile shows in the list of all', () => {
  own.addProfile(sampleProfile('Games', { platform: 'Windows' }))
  own.updateProfile(sampleProfile('Games', { platform: 'generic' }))
  expect(useProfilesStore.getState().allProfiles[0]?.platform).toBe('generic')
})

test('what changes while the cloud is asked for the profiles outlives its older answer', async () => {
  const old = ['Games', 'Letters'].map((name) => sampleProfile(name))
  for (const profile of old) own.addProfile(profile)
  cloud.answer(profileEndpoints.getDeviceProfiles, () => {
    own.updateProfile(sampleProfile('Games', { platform: 'generic' }))
    own.removeLocalProfile('letters')
    own.addProfile(sampleProfile('Mail'))
    return old
  })
  await own.getProfiles()
  const { profiles } = useProfilesStore.getState()
  expect(profiles.map(({ id, platform }) => [id, platform])).toEqual([
    ['games', 'generic'],
    ['mail', undefined],
  ])
})

test('a profile that goes is told of once, however it goes', async () => {
  const told = vi.fn()
  const end = subscribe('profileDeleted', ({ profile }) => told(profile.id))
  cloud.answer(profileEndpoints.deleteProfile, () => {
    own.removeLocalProfile('games')
    return {}
  })
  for (const name of ['Games', 'Letters']) own.addProfile(sampleProfile(name))
  await own.deleteProfile('games')
  own.removeLocalProfile('letters')
  expect(told.mock.calls.flat()).toEqual(['games', 'letters'])
  // One of an organization that the person has left is missing in the cloud's next list, unlike one that is new.
  for (const name of ['Reception', 'Mail']) own.addProfile(sampleProfile(name))
  cloud.answer(profileEndpoints.getDeviceProfiles, () => {
    own.addProfile(sampleProfile('Chat'))
    return [sampleProfile('Mail')]
  })
  await own.getProfiles()
  expect(told.mock.calls.flat()).toEqual(['games', 'letters', 'reception'])
  end()
})

test('deleting a profile tells the others once, and only when the cloud agreed', async () => {
  own.addProfile(sampleProfile('Games'))
  expect((await own.deleteProfile('games')).resultType).toBe('NoResponse')
  expect(useProfilesStore.getState().profiles).toHaveLength(1)
  cloud.answer(profileEndpoints.deleteProfile, {})
  publish('userProfileDeleted', { profileId: 'games' })
  await vi.waitFor(() => expect(useProfilesStore.getState().profiles).toHaveLength(0))
  expect(cloud.callsOf(profileEndpoints.deleteProfile)).toHaveLength(2)
})

const group = {
  deviceProfileGroupId: 'g',
  deviceProfileGroup: [{ locale: 'en-us' as const }, { locale: 'fr' as const }],
}
const listed = [
  sampleProfile('Letters', { platform: 'MacOS', interests: ['Write'] }),
  sampleProfile('Numbers', { platform: 'Windows', ...programsOf('Excel') }),
  sampleProfile('Browse', { isPublic: true, defaultLocale: 'en-us', isDefaultInGroup: true, ...group }),
  sampleProfile('Naviguer', { isPublic: true, defaultLocale: 'fr', ...group }),
  sampleProfile('Budget', { originatedByProfileId: 'numbers' }),
]
test.each([
  ['everything', ['', 'generic', 'en-us'], ['Letters', 'Numbers', 'Browse', 'Budget']],
  ['one system', ['', 'MacOS', 'en-us'], ['Letters', 'Browse', 'Budget']],
  ['another language', ['', '', 'fr'], ['Letters', 'Numbers', 'Naviguer', 'Budget']],
  ['a language without a translation', ['', '', 'de'], ['Letters', 'Numbers', 'Browse', 'Budget']],
  ['a program, also of the origin', [' excel', '', 'en-us'], ['Numbers', 'Budget']],
  ['own ones by their mark', ['(custom)', '', 'en-us'], ['Letters', 'Numbers', 'Budget']],
  ['an interest', ['', '', 'en-us', 'write'], ['Letters']],
] as const)('the list shows %s', (_, filter, names) => {
  useProfilesStore.setState({ allProfiles: listed })
  const [query, platform, locale, interest] = filter
  expect(namesOf(own.filterProfiles(query, platform, locale, interest))).toEqual(names)
})

test('a loosely spoken name finds the profile that it fits best', async () => {
  useProfilesStore.setState({ allProfiles: listed })
  expect((await own.fuzzySearchProfiles('leters'))[0]?.name).toBe('Letters')
  expect((await own.fuzzySearchProfiles('EXCEL'))[0]?.name).toBe('Numbers')
  expect(await own.fuzzySearchProfiles('quite another thing')).toEqual([])
})

test('every use of a command in own profiles is known', () => {
  const macros = [{ id: 'm', commands: [' Save ', ''], events: [] }]
  const configuration = {
    macros,
    commandKeyMappings: [{ key: 'enter', commands: ['save'] }],
    dictationCommands: ['write'],
  }
  own.addProfile(sampleProfile('Mine', { configuration }))
  publish('default-profiles-updated', [sampleProfile('Public', { isPublic: true, configuration })])
  const { result } = renderHook(useProfileCommands)
  const uses = result.current.getAllProfileCommandsMap()
  expect([...uses.keys()]).toEqual(['save', 'write'])
  expect(uses.get('save')).toMatchObject([
    { id: 'mine', source: 'macro', macroOrKeyId: 'm' },
    { source: 'key', macroOrKeyId: 'enter' },
  ])
})

test('a computer without a profile runs the best that there is, other devices none', async () => {
  const { result } = renderHook(useProfileCommands)
  const fallback = async () => (await result.current.getFallbackProfile('Windows'))?.name
  useDeviceStore.setState({
    devices: [sampleDevice('computer', { currentProfile: null, defaultProfileId: 'chosen' })],
    virtualDeviceId: 'computer',
  })
  useProfilesStore.setState({ allProfiles: listed })
  expect(await fallback()).toBe('Numbers')
  cloud.answer(profileEndpoints.getPublicProfileById, sampleProfile('Chosen'))
  expect(await fallback()).toBe('Chosen')
  localStorage.setItem('DEVICE_CURRENT_PROFILE', JSON.stringify(sampleProfile('Last')))
  expect(await fallback()).toBe('Last')
  useCurrentDeviceStore.setState({ id: 'phone' })
  expect(await fallback()).toBeUndefined()
  useCurrentDeviceStore.getState().clearAll()
})
