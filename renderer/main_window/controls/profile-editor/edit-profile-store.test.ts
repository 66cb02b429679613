// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { followProfileChanges, useProfilesStore } from '#renderer/controls/profiles'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import type { Macro, ProfileHotkey, ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { useEditProfileStore } from './edit-profile-store.ts'

const editor = useEditProfileStore.getState()
const now = () => useEditProfileStore.getState()
const listed = () => useProfilesStore.getState().profiles

const macro = (id: string, ...commands: string[]): Macro => ({ id, name: id, commands, events: [] })
const games = sampleProfile('Games', {
  platform: 'Windows',
  interests: ['game_play'],
  modifiedDate: '1',
  configuration: { macros: [macro('jump', 'jump'), macro('run', 'run')] },
})

let cloud: FakeCloud
/** Ends the wait of every request that was held. */
let letGo: () => void
let end: () => void
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  letGo = () => {}
  let made = 0
  const saved = (content: ProfileUpdateModel, id: string): UserDeviceProfile => ({
    ...structuredClone(content),
    id,
    modifiedDate: '2',
  })
  cloud = new FakeCloud()
    .answer(profileEndpoints.updateProfile, ({ content, params }) => saved(content, params.profileId ?? ''))
    .answer(profileEndpoints.createProfile, ({ content }) => saved(content, `new ${++made}`))
  useProfilesStore.getState().clearProfiles()
  editor.unloadProfile()
  useAlertsStore.setState({ error: null, success: null, warning: null })
  useCurrentUserStore.setState({ signalRConnected: true })
  end = followProfileChanges()
  useProfilesStore.getState().addProfile(games)
})
afterEach(() => end())

/** Has the cloud answer only when `letGo` is called. */
const holdUpdates = (modifiedDate?: string) => {
  const held = new Promise<void>((resolve) => {
    letGo = resolve
  })
  cloud.answer(profileEndpoints.updateProfile, async ({ content, params }) => {
    await held
    return { ...structuredClone(content), id: params.profileId, ...(modifiedDate && { modifiedDate }) }
  })
}
const type = (name: string) => {
  editor.updateName(name)
  editor.setHasChanges(true)
}
const updates = () => cloud.callsOf(profileEndpoints.updateProfile).map(({ content }) => content)
const creations = () => cloud.callsOf(profileEndpoints.createProfile).map(({ content }) => content)
const toast = () => {
  const { error, success, warning } = useAlertsStore.getState()
  return error ?? warning ?? success
}

test('a profile goes back to the account as it came, with what this version knows nothing of', async () => {
  const configuration = {
    macros: [{ ...macro('jump', 'jump', 'hotkey_up'), newField: 1 }],
    commandKeyMappings: [
      { key: 'enter', commands: ['send'] },
      { key: 'hyper', commands: ['warp'] },
    ],
    audioEvents: [{ commands: ['who'], outputSpeech: 'me' }],
    hotkeys: [{ command: 'hotkey_up', displayName: 'up', localId: 'b', macroLocalId: 'jump' }],
    dictationCommands: ['write'],
    associatedPrograms: ['Doom'],
    suggestedGeneratePrompts: ['a poem'],
    suggestedRewritePrompts: ['shorter'],
    laterList: ['kept'],
  }
  useProfilesStore.getState().updateProfile({ ...games, configuration })
  editor.updateProfileState({ ...games, configuration })
  expect((await editor.saveChanges()).resultType).toBe('Ok')
  const { configuration: sent, ...rest } = updates()[0] as ProfileUpdateModel
  expect(rest).toMatchObject({
    name: 'Games',
    platform: 'Windows',
    interests: ['game_play'],
    description: '',
  })
  const { commandKeyMappings, ...others } = configuration
  expect(sent).toMatchObject(others)
  expect(sent.commandKeyMappings).toEqual(expect.arrayContaining(commandKeyMappings))
})

test('an organization keeps its profile, whichever page it is changed on', async () => {
  const shared = { ...games, organizationId: 'workshop' }
  useProfilesStore.getState().updateProfile(shared)
  editor.updateProfileState(shared)
  await editor.saveChanges()
  expect(updates()[0]?.organizationId).toBe('workshop')
})

test('a copy of an organization’s profile belongs to whoever makes it', async () => {
  editor.updateProfileState(
    editor.getClonedProfile({ ...games, organizationId: 'workshop' }, 'games', 'My games'),
  )
  await editor.saveChanges()
  expect(creations()[0]).not.toHaveProperty('organizationId')
})

test('a profile without bindings has every key and no phrases; a blank one has them when they are wanted', () => {
  const phrases = () => now().commandKeyMappings.flatMap(({ commands }) => commands).length
  editor.updateProfileState(games)
  expect([phrases(), now().commandKeyMappings.length > 100]).toEqual([0, true])
  editor.setIsDefaultBindingsIncluded(false)
  editor.setDefaultProfile('de')
  expect([phrases(), now().dictationCommands, now().name]).toEqual([0, ['schreiben'], ''])
  editor.setIsDefaultBindingsIncluded(true)
  editor.setDefaultProfile('pt')
  expect([phrases() > 100, now().defaultLocale, now().originalProfile]).toEqual([true, 'en-us', undefined])
})

test('what is typed while a save runs is kept, and saved next', async () => {
  editor.updateProfileState(games)
  type('Old games')
  holdUpdates()
  const first = editor.saveChanges()
  type('Old and new games')
  letGo()
  await first
  expect([now().name, now().hasChanges, now().originalProfile?.name]).toEqual([
    'Old and new games',
    true,
    'Old games',
  ])
  await editor.saveChanges()
  expect([now().hasChanges, updates().map(({ name }) => name)]).toEqual([
    false,
    ['Old games', 'Old and new games'],
  ])
  expect(now().newerVersion).toBeNull()
})

test('a page that keeps its edits to itself can tell of them while a save runs', async () => {
  editor.updateProfileState(games)
  type('Old games')
  holdUpdates()
  const save = editor.saveChanges()
  editor.setHasChanges(true)
  letGo()
  await save
  expect(now().hasChanges).toBe(true)
})

test('two presses make one profile, and the second brings what was typed in between', async () => {
  editor.setDefaultProfile('en-us')
  type('Mail')
  await Promise.all([editor.saveChanges(), editor.saveChanges(), editor.saveChanges()])
  expect([creations().length, updates().length, now().id]).toEqual([1, 0, 'new 1'])
  expect(listed().map(({ name }) => name)).toEqual(['Games', 'Mail'])

  editor.setDefaultProfile('en-us')
  type('Notes')
  const first = editor.saveChanges()
  type('My notes')
  const [one, two] = await Promise.all([first, editor.saveChanges()])
  expect([one.data?.name, two.data?.name, two.data?.id]).toEqual(['Notes', 'My notes', 'new 2'])
  expect(creations()).toHaveLength(2)
})

test('a save that fails keeps every edit, and can be tried again', async () => {
  editor.updateProfileState(games)
  type('Old games')
  cloud.answer(profileEndpoints.updateProfile, ApiResult.NoResponse())
  expect((await editor.saveChanges()).resultType).toBe('NoResponse')
  expect([now().name, now().hasChanges, toast()]).toEqual([
    'Old games',
    true,
    'Error saving app controls. Please try again.',
  ])
  expect(listed()).toEqual([games])
})

test('a save says what is wrong instead of asking the cloud', async () => {
  useProfilesStore.getState().addProfile(sampleProfile('Mail'))
  editor.updateProfileState(games)
  const tries: [string, string][] = [
    ['', 'Empty app controls name'],
    ['mail', 'Duplicate App Controls name'],
  ]
  for (const [name, problem] of tries) {
    type(name)
    expect((await editor.saveChanges()).resultType).toBe('Invalid')
    expect(now().profileConflictErrors.flatMap(({ items }) => items)).toMatchObject([
      { displayString: problem, scrollID: 'profile-name-input', pageLink: '/profiles/edit/games' },
    ])
  }
  type('GAMES')
  editor.updateAudioEvents([{ outputSpeech: 'Hello', commands: [{ command: '', commandType: 'voice' }] }])
  await editor.saveChanges()
  expect(toast()).toMatch(/^You have missing controls in your talk back/)
  expect(updates()).toEqual([])
})

test('phrases are compared and saved without the blanks around them, which nobody hears', async () => {
  const edit = (...phrases: string[]) => {
    const commands = phrases.map((command) => ({ command, commandType: 'voice' as const }))
    editor.updateMacros([{ id: 'jump', name: 'jump', events: [], commands }, ...now().macros.slice(1)])
    return editor.saveChanges()
  }
  editor.updateProfileState(games)
  expect((await edit('run ')).resultType).toBe('Invalid')
  expect(now().profileConflictErrors.map(({ title }) => title)).toEqual(['Identical control inputs'])
  expect((await edit(' ')).resultType).toBe('Invalid')
  expect((await edit(' hop ', 'high jump')).resultType).toBe('Ok')
  expect(updates().map(({ configuration }) => configuration.macros?.[0]?.commands)).toEqual([
    ['hop', 'high jump'],
  ])
})

test('warnings let a save through, and stay when the list hears of it', async () => {
  editor.updateProfileState({
    ...games,
    configuration: { macros: [macro('a', 'a'), { ...macro('b', 'b'), name: 'a' }] },
  })
  useProfilesStore.getState().updateProfile(now().originalProfile ?? games)
  type('Old games')
  expect((await editor.saveChanges()).resultType).toBe('OkWithWarnings')
  expect(now().profileConflictWarnings.map(({ title }) => title)).toEqual(['Duplicate Control Names'])
  expect([now().hasChanges, toast(), listed()[0]?.name]).toEqual([
    false,
    'App controls saved with warnings',
    'Old games',
  ])
})

const elsewhere = { ...games, name: 'Theirs', modifiedDate: '3' }
test.each([
  ['own', ['Mine'], 'Mine', false, 'Ok'],
  ['other', [], 'Theirs', false, 'Ok'],
  [null, [], 'Mine', true, 'Invalid'],
] as const)(
  'when another device saved the profile meanwhile, people choose: %s',
  async (choice, sent, name, hasChanges, resultType) => {
    editor.updateProfileState(games)
    type('Mine')
    useProfilesStore.getState().updateProfile(elsewhere)
    const save = editor.saveChanges()
    expect([now().newerVersion, updates()]).toEqual([elsewhere, []])
    editor.chooseVersion(choice)
    expect((await save).resultType).toBe(resultType)
    expect(updates().map((profile) => profile.name)).toEqual(sent)
    expect([now().name, now().hasChanges, now().newerVersion]).toEqual([name, hasChanges, null])
  },
)

test.each([
  ['own', 'before', ['Mine', 'Mine']],
  ['own', 'after', ['Mine', 'Mine']],
  // The account has their version only if it came last.
  ['other', 'before', ['Mine', 'Theirs']],
  ['other', 'after', ['Mine']],
] as const)(
  'the %s version stays of two that are saved at once when the account took theirs %s',
  async (choice, order, sent) => {
    editor.updateProfileState(games)
    type('Mine')
    holdUpdates(order === 'before' ? '4' : '2')
    const save = editor.saveChanges()
    useProfilesStore.getState().updateProfile(elsewhere)
    letGo()
    await expect.poll(() => now().newerVersion).toEqual(elsewhere)
    expect([now().name, now().hasChanges, toast()]).toEqual(['Mine', true, null])
    holdUpdates('5')
    letGo()
    editor.chooseVersion(choice)
    expect((await save).resultType).toBe('Ok')
    expect(updates().map(({ name }) => name)).toEqual(sent)
    const name = choice === 'own' ? 'Mine' : 'Theirs'
    expect([now().name, now().hasChanges, listed()[0]?.name]).toEqual([name, false, name])
  },
)

test('what another computer saved while the hub was away is asked about, and not undone', async () => {
  useCurrentUserStore.setState({ signalRConnected: false })
  const elsewhere = { ...games, name: 'Games of Ben', modifiedDate: '2' }
  cloud.answer(profileEndpoints.getDeviceProfiles, ApiResult.NoResponse())
  editor.updateProfileState(games)
  type('Games of Mia')
  expect((await editor.saveChanges()).resultType).toBe('NoResponse')

  cloud.answer(profileEndpoints.getDeviceProfiles, [elsewhere])
  const saving = editor.saveChanges()
  await expect.poll(() => now().newerVersion).toEqual(elsewhere)
  expect([updates(), now().name, now().isSaving]).toEqual([[], 'Games of Mia', false])
  editor.chooseVersion('own')
  expect((await saving).resultType).toBe('Ok')
  expect(updates()).toMatchObject([{ name: 'Games of Mia' }])
})

test('a new profile that the cloud made without an answer isn’t made twice', async () => {
  editor.setDefaultProfile('en-us')
  type('Mail')
  cloud.answer(profileEndpoints.createProfile, ApiResult.NoResponse())
  await editor.saveChanges()
  cloud.answer(profileEndpoints.createProfile, ({ content }) => ({
    ...structuredClone(content),
    modifiedDate: '2',
  }))
  type('My mail')
  expect((await editor.saveChanges()).resultType).toBe('Ok')
  const [id] = creations().map((profile) => profile.id)
  expect(creations()).toMatchObject([{ name: 'Mail' }, { id, name: 'My mail' }])
  expect(listed().map(({ name }) => name)).toEqual(['Games', 'My mail'])

  // The next one is another.
  editor.setDefaultProfile('en-us')
  type('Letters')
  await editor.saveChanges()
  expect(listed()).toHaveLength(3)
})

test('stars that were set in the panel meanwhile are no other version, and outlast the save', async () => {
  editor.updateProfileState(games)
  type('Old games')
  const macros = [{ ...macro('jump', 'jump'), isFavorite: true }, macro('run', 'run')]
  useProfilesStore.getState().updateProfile({ ...games, modifiedDate: '3', configuration: { macros } })
  expect((await editor.saveChanges()).resultType).toBe('Ok')
  expect(updates()[0]?.configuration.macros.map(({ isFavorite }) => isFavorite)).toEqual([true, undefined])
})

test('a new profile of which only the hub tells can still be saved under its name', async () => {
  editor.setDefaultProfile('en-us')
  type('Mail')
  cloud.answer(profileEndpoints.createProfile, ApiResult.NoResponse())
  await editor.saveChanges()
  const [id = ''] = creations().map((profile) => profile.id)
  useProfilesStore.getState().addProfile(sampleProfile('Mail', { id }))
  editor.updateDictationCommands(['write'])
  expect((await editor.saveChanges()).resultType).toBe('Ok')
  expect([creations().length, updates().map(({ name }) => name), now().id]).toEqual([1, ['Mail'], id])
})

test('what another device deleted is saved as a new profile', async () => {
  editor.updateProfileState(games)
  type('Old games')
  useProfilesStore.getState().removeLocalProfile('games')
  cloud.answer(profileEndpoints.updateProfile, ApiResult.NotFound())
  await editor.saveChanges()
  expect([now().id, now().hasChanges, listed().map(({ name }) => name)]).toEqual([
    'new 1',
    false,
    ['Old games'],
  ])
})

test('a save that ends after another profile was opened leaves that one alone', async () => {
  editor.updateProfileState(games)
  type('Old games')
  holdUpdates()
  const save = editor.saveChanges()
  editor.updateProfileState(sampleProfile('Mail'))
  type('My mail')
  letGo()
  await save
  expect([now().id, now().name, now().hasChanges]).toEqual(['mail', 'My mail', true])
  expect(listed()[0]?.name).toBe('Old games')
})

test('a copy has no id, keeps where it comes from and takes a free name', () => {
  editor.updateProfileState({ ...games, isPublic: true })
  expect(editor.getPublicProfileNameIfDuplicate()).toBe('Games 2')
  const copy = editor.getClonedProfile(games, 'games', 'Games 2')
  expect(copy).toMatchObject({ name: 'Games 2', originatedByProfileId: 'games' })
  expect(copy).not.toHaveProperty('id')
  copy.configuration.macros.pop()
  expect(games.configuration.macros).toHaveLength(2)
})

test('a shared profile is shown once it came, unless something else was opened', async () => {
  cloud.answer(profileEndpoints.openSharedProfile, ({ params }) => sampleProfile(`From ${params.shareCode}`))
  await editor.loadPreview('a b')
  expect([now().name, now().isLoading]).toEqual(['From a b', false])
  const late = editor.loadPreview('late')
  editor.updateProfileState(games)
  await late
  expect([now().name, now().isLoading]).toEqual(['Games', false])
  cloud.answer(profileEndpoints.openSharedProfile, ApiResult.NotFound())
  expect((await editor.loadPreview('gone')).resultType).toBe('NotFound')
})

const buttons = () =>
  now().hotkeys.map(({ command, displayName, macroLocalId }) => [command, displayName, macroLocalId])

test('the buttons of the panel follow the inputs that name them', () => {
  const hotkeys: ProfileHotkey[] = [{ command: 'hotkey_up', displayName: 'up' }]
  editor.updateProfileState({ ...games, configuration: { macros: [macro('jump', 'hotkey_up')], hotkeys } })
  const jump = () => now().macros.find(({ id }) => id === 'jump') ?? now().macros[0]
  const held = jump()
  if (!held) throw new Error('The macro is gone')
  expect(editor.updateHotkeyFromMacro('hotkey_high', held, 0, 'hotkey_up')).toBe(now().hotkeys[0]?.localId)
  expect(buttons()).toEqual([['hotkey_high', 'high', 'jump']])
  expect(editor.updateHotkeyFromMacro('hotkey_far', held, 1, 'hotkey_')).toBe(now().hotkeys[1]?.localId)
  expect(editor.updateHotkeyFromMacro('far', held, 1, '')).toBeUndefined()
  for (const input of held.commands) editor.removeHotkeyFromMacro(input)
  expect(buttons()).toEqual([['hotkey_far', 'far', 'jump']])
})

test('buttons of the older form get that of today, one after the other', () => {
  const hotkeys = [
    { command: 'jump', displayName: 'Jump!' },
    { command: 'run', displayName: 'Run!', macroName: 'Run' },
    { command: 'gone', displayName: 'Gone' },
  ]
  editor.updateProfileState({ ...games, configuration: { ...games.configuration, hotkeys } })
  expect([now().isDeprecatedHotkey, now().hotkeys.map(({ macroName }) => macroName)]).toEqual([
    true,
    ['Deprecated Hotkey', 'Run', 'Deprecated Hotkey'],
  ])
  for (const button of now().hotkeys) editor.updateDeprecatedHotkey(button, now().macros)
  expect(buttons()).toEqual([
    ['hotkey_Jump!', 'Jump!', 'jump'],
    ['hotkey_Run!', 'Run!', 'run'],
  ])
  expect(now().macros.map(({ commands }) => commands.map(({ command }) => command))).toEqual([
    ['jump', 'hotkey_Jump!'],
    ['run', 'hotkey_Run!'],
  ])
})
