import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { HubConnection } from '@microsoft/signalr'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { deviceEndpoints, type HubEvent } from '#shared/cloud'
import type { DeviceChanges, ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from './index.ts'
import { practiceGameType } from './practice-game/index.ts'
import { type Person, signUp } from './testing/index.ts'

let dataFolder: string
let cloud: Cloud
let ada: Person
const connections: HubConnection[] = []

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'records-'))
  cloud = await startCloud({ port: 0, dataFolder })
  ada = await signUp(cloud)
})

afterEach(async () => {
  await Promise.all(connections.splice(0).map((connection) => connection.stop()))
  await cloud.close()
  removeFolder(dataFolder)
})

const dataOf = <Data>({
  resultType,
  errors,
  data,
}: {
  resultType: string
  errors: unknown
  data?: Data
}): Data => {
  if (resultType !== 'Ok' || data === undefined) throw new Error(`${resultType}: ${errors}`)
  return data
}

const register = async (person: Person, hardwareId: string, name = hardwareId) =>
  dataOf(await person.devices.registerDesktop({ hardwareId, name, platform: 'Windows' }))

/** Another computer of the same person, which notes what it is told. */
const otherComputer = async (...events: HubEvent[]) => {
  const person = await ada.again()
  const { device, token } = await register(person, 'other')
  const connection = person.connection(token.token)
  connections.push(connection)
  const told: unknown[][] = []
  for (const event of events) connection.on(event, (...args) => told.push([event, ...args]))
  await connection.start()
  return { person, device, told }
}

const modelOf = ({ id: _, ...profile }: UserDeviceProfile) => profile as unknown as ProfileUpdateModel

test('a computer finds its device again, with all that was set and with fields that nobody knows', async () => {
  const { device } = await register(ada, 'this one', 'Desk')
  expect(device).toMatchObject({ device: { name: 'Desk' }, platform: 'Windows', isVerified: true })
  const changed = { ...device, nameOverride: 'My desk', isAutoListen: true, newField: { deep: [1] } }
  const saved = dataOf(await ada.devices.updateDevice(device.id, changed))
  expect(saved).toMatchObject({ nameOverride: 'My desk', isAutoListen: true, newField: { deep: [1] } })
  expect(Date.parse(saved.modifiedDate)).toBeGreaterThan(Date.parse(device.modifiedDate))

  await ada.devices.disableDevice(device.id)
  expect(dataOf(await ada.devices.getDevices())).toEqual([])
  await cloud.close()
  cloud = await startCloud({ port: 0, dataFolder })
  const back = await register(await signUp(cloud), 'this one', 'Desk')
  expect(back.device).toMatchObject({ id: device.id, nameOverride: 'My desk', newField: { deep: [1] } })
})

test('whoever changes a device leaves alone what another has changed of it', async () => {
  const { device } = await register(ada, 'this one')
  const change = (changes: DeviceChanges) => ada.devices.updateDevice(device.id, changes)
  await change({
    nameOverride: 'My desk',
    genAISettings: { autoWarmModel: false, disableButtonNames: ['Buy'] },
  })
  const saved = dataOf(await change({ nameOverride: null, genAISettings: { disableButtonNames: ['Send'] } }))
  expect(saved.nameOverride ?? null).toBeNull()
  expect(saved).toMatchObject({ genAISettings: { autoWarmModel: false, disableButtonNames: ['Send'] } })
})

test('what only the cloud decides is not taken from a device that sends itself back', async () => {
  const { device } = await register(ada, 'this one')
  const stale = { ...device, currentProfile: null, isConnected: true, id: 'another', defaultProfileId: 'x' }
  const saved = dataOf(await ada.devices.updateDevice(device.id, stale))
  expect(saved).toMatchObject({ id: device.id, isConnected: false, defaultProfileId: null })
  expect(saved.currentProfile?.id).toBe(device.currentProfile?.id)
})

test('a newcomer finds a profile that types a text, once, in their language', async () => {
  const maria = await signUp(cloud, 'maria@example.com', 'es')
  const { device } = await register(maria, 'hers')
  const [profile, ...others] = dataOf(await maria.profiles.getDeviceProfiles())
  expect(others).toEqual([])
  expect(device.currentProfile).toEqual(profile)
  expect(profile).toMatchObject({ name: 'Mis primeros controles', defaultLocale: 'es', isPublic: false })
  expect(profile?.configuration.macros[0]?.events[0]).toMatchObject({ eventType: 'Type' })

  await maria.profiles.deleteProfile(profile?.id ?? '')
  expect((await register(maria, 'her second')).device.currentProfile).toBeNull()
  expect(dataOf(await maria.profiles.getDeviceProfiles())).toEqual([])
})

test('a device that is no computer offers what its type can do, with the phrases that people gave it', async () => {
  const registration = { hardwareId: 'browser', name: 'Game', platform: 'generic' } as const
  const { device } = dataOf(
    await ada.rest.call(deviceEndpoints.registerDevice, {
      ...registration,
      deviceTypeId: practiceGameType.id,
    }),
  )
  expect(device.device.deviceType).toEqual(practiceGameType)
  const jump = 'practice-game-jump'
  const phrasesIn = async (locale: 'en-us' | 'de') =>
    dataOf(await ada.controls.getDeviceCustomControls(device.id, locale)).controls.find(
      ({ id }) => id === jump,
    )?.commands
  expect([await phrasesIn('en-us'), await phrasesIn('de')]).toEqual([['jump'], ['springen']])
  await ada.controls.updateDeviceCustomControls(device.id, [
    { deviceTypeCustomControlId: jump, commands: ['hop'] },
  ])
  expect(await phrasesIn('en-us')).toEqual(['hop'])
  const [listed] = dataOf(await ada.devices.getDevices())
  expect(listed?.customControls?.map(({ commands }) => commands)).toEqual([['hop'], ['duck'], ['shout']])
})

test('a profile that is sent twice, as its answer got lost, is there once, and stays with whom it belongs to', async () => {
  await register(ada, 'this one')
  const [first] = dataOf(await ada.profiles.getDeviceProfiles())
  if (!first) throw new Error('Ada has no profile')
  const letters = { ...modelOf(first), name: 'Letters', id: 'chosen here' }
  await ada.profiles.createProfile(letters)
  dataOf(await ada.profiles.createProfile({ ...letters, name: 'My letters' }))
  const eve = await signUp(cloud, 'eve@example.com')
  expect((await eve.profiles.createProfile({ ...letters, name: 'Hers' })).resultType).toBe('Invalid')
  const names = dataOf(await ada.profiles.getDeviceProfiles()).map(({ name }) => name)
  expect(names).toEqual([first.name, 'My letters'])
})

test('what one computer changes reaches the others, and not itself', async () => {
  const { device } = await register(ada, 'this one')
  const own = ada.connection(dataOf(await ada.devices.getDeviceToken(device.id)).token)
  connections.push(own)
  const echoes: unknown[] = []
  own.on('ProfileUpdated', (profile) => echoes.push(profile))
  await own.start()
  const { told } = await otherComputer(
    'ProfileCreated',
    'ProfileUpdated',
    'ProfileDeleted',
    'UserLocalePreferencesChanged',
    'UserAppInterfaceControlsUpdated',
    'DeviceDeleted',
  )
  const [first] = dataOf(await ada.profiles.getDeviceProfiles())
  if (!first) throw new Error('No profile')
  const created = dataOf(await ada.profiles.createProfile({ ...modelOf(first), name: 'Games' }))
  const updated = dataOf(
    await ada.profiles.updateProfile(created.id ?? '', { ...modelOf(created), name: 'Play' }),
  )
  await ada.profiles.deleteProfile(created.id ?? '')
  const locales = { defaultLocale: 'fr', defaultVoiceLocale: 'fr' } as const
  await ada.account.saveUserLocales(locales)
  const phrases = [{ appInterfaceControlId: 'norvanta-open-app', commands: ['launch'] }]
  await ada.controls.updateAppInterfaceControls(phrases)
  await ada.devices.deleteDevice(device.id)
  await expect
    .poll(() => told)
    .toEqual([
      ['ProfileCreated', created],
      ['ProfileUpdated', updated],
      ['ProfileDeleted', created.id],
      ['UserLocalePreferencesChanged', locales],
      ['UserAppInterfaceControlsUpdated', phrases],
      ['DeviceDeleted', device.id],
    ])
  expect(echoes).toEqual([])
})

test('a device carries its profile, changed or gone, to everybody', async () => {
  const { device } = await register(ada, 'this one')
  const { told } = await otherComputer('DeviceUpdated')
  const profile = device.currentProfile
  if (!profile?.id) throw new Error('No profile')
  const latest = () => told.findLast(([, changed]) => (changed as typeof device).id === device.id)?.[1]

  await ada.profiles.updateProfile(profile.id, { ...modelOf(profile), name: 'Renamed' })
  await expect.poll(latest).toMatchObject({ currentProfile: { name: 'Renamed' } })

  const [publicOne] = dataOf(
    await ada.profiles.getPublicProfiles({ skip: 0, isHidden: false, platform: 'Windows' }),
  )
  await ada.devices.updateDeviceProfile(device.id, { defaultProfileId: publicOne?.id })
  await expect.poll(latest).toMatchObject({ currentProfile: null, defaultProfileId: publicOne?.id })
  await ada.devices.updateDeviceProfile(device.id, { customProfileId: profile.id })
  await ada.profiles.deleteProfile(profile.id)
  await expect.poll(latest).toMatchObject({ currentProfile: null, defaultProfileId: publicOne?.id })
})

test('people see, change and command only what is theirs', async () => {
  const { device, token } = await register(ada, 'this one')
  const profileId = device.currentProfile?.id ?? ''
  const eve = await signUp(cloud, 'eve@example.com')
  const hers = await register(eve, 'this one')
  expect(hers.device.id).not.toBe(device.id)
  const model = modelOf(dataOf(await ada.profiles.getDeviceProfiles())[0] as UserDeviceProfile)
  const answers = [
    eve.devices.updateDevice(device.id, device),
    eve.devices.getDeviceToken(device.id),
    eve.devices.deleteDevice(device.id),
    eve.devices.disableDevice(device.id),
    eve.devices.sendDeviceCommand(device.id, 'jump', token.token),
    eve.controls.getDeviceCustomControls(device.id, 'en-us'),
    eve.controls.updateDeviceCustomControls(device.id, []),
    eve.profiles.updateProfile(profileId, model),
    eve.profiles.deleteProfile(profileId),
    eve.profiles.getProfileShares(profileId),
  ]
  for (const { resultType } of await Promise.all(answers)) expect(resultType).toBe('NotFound')
  // Choosing somebody else's profile for a device must not show it.
  const chosen = dataOf(await eve.devices.updateDeviceProfile(hers.device.id, { customProfileId: profileId }))
  expect(chosen.currentProfile).toBeNull()
  expect(dataOf(await ada.devices.getDevices())).toHaveLength(1)
})

test('nothing is told without a valid sign-in, and nothing is left of a deleted account', async () => {
  const nobody = await fetch(`${cloud.url}/api/devices`)
  expect(nobody.status).toBe(403)
  const { device } = await register(ada, 'this one')
  const second = await ada.again()
  expect(await ada.account.deleteCurrentUser()).toMatchObject({ resultType: 'Ok' })
  for (const person of [ada, second])
    expect(await person.devices.getDevices()).toMatchObject({ resultType: 'Unauthorized' })
  const anew = await register(await ada.again(), 'this one')
  expect(anew.device.id).not.toBe(device.id)
})

test('the account record keeps preferences, languages and a new password', async () => {
  const preferences = { featureFlags: ['enableMetrics'], isWarningConflictIndicatorsOptOut: true }
  await ada.account.updateUserPreferences(preferences)
  await ada.account.updateEmailPreferences({ isEmailOptIn: true })
  await ada.account.saveUserLocales({ defaultLocale: 'de', defaultVoiceLocale: 'en-gb' })
  expect(dataOf(await ada.account.getCurrentUser())).toMatchObject({
    email: 'ada@example.com',
    firstName: 'Ada',
    isEmailVerified: true,
    isEmailOptIn: true,
    userPreferences: preferences,
    localePreferences: { defaultLocale: 'de', defaultVoiceLocale: 'en-gb' },
  })
  const change = (oldPassword: string, newPassword: string, confirmPassword = newPassword) =>
    ada.account.updatePassword({ oldPassword, newPassword, confirmPassword })
  expect((await change('correct horse', 'new password', 'other')).errors[0]).toContain('differ')
  expect((await change('correct horse', 'short')).errors[0]).toContain('at least 8')
  expect((await change('wrong', 'new password')).errors[0]).toContain('old password')
  expect(await change('correct horse', 'new password')).toMatchObject({ resultType: 'Ok' })
  await expect(ada.again()).rejects.toThrow()
})

test('new terms of service are asked for until somebody accepts just these', async () => {
  const terms = { requiredVersion: '2', effectiveDate: '2030-01-01' }
  const folder = join(dataFolder, 'strict')
  const strict = await startCloud({ port: 0, dataFolder: folder, terms })
  try {
    const { account } = await signUp(strict)
    expect((await account.acceptTos({ version: '1', ipAddress: '' })).resultType).not.toBe('Ok')
    expect((await account.getPendingTerms()).data).toEqual({ terms })
    expect((await account.acceptTos({ version: '2', ipAddress: '' })).resultType).toBe('Ok')
    expect((await account.getPendingTerms()).data).toEqual({ terms: null })
  } finally {
    await strict.close()
  }
})

test('phrases of controls are kept, and go back to the first ones when they are taken away', async () => {
  const { device } = await register(ada, 'this one')
  const built = { id: 'norvanta-open-panel', name: 'Panel', commands: ['show'], defaultCommands: ['show'] }
  await ada.controls.updateCustomUserDeviceControls(device.id, [built], 'en-us')
  const override = (...commands: string[]) =>
    ada.controls.updateDeviceCustomControls(device.id, [{ deviceTypeCustomControlId: built.id, commands }])
  const phrases = async () =>
    dataOf(await ada.controls.getDeviceCustomControls(device.id, 'en-us')).controls[0]?.commands
  await override('come here')
  expect(await phrases()).toEqual(['come here'])
  expect(dataOf(await ada.devices.getDevices())[0]?.customDeviceTypeControlOverrides).toHaveLength(1)
  await override()
  expect(await phrases()).toEqual(['show'])

  const global = async (locale: 'en-us' | 'ja') =>
    dataOf(await ada.controls.getUserAppInterfaceControls(locale)).controls[0]
  await ada.controls.updateAppInterfaceControls([
    { appInterfaceControlId: 'norvanta-open-app', commands: ['launch'] },
  ])
  expect(await global('en-us')).toMatchObject({
    id: 'norvanta-open-app',
    commands: ['launch'],
    defaultCommands: ['open'],
    isPrefixVoiceCommand: true,
  })
  await ada.controls.updateAppInterfaceControls([
    { appInterfaceControlId: 'norvanta-open-app', commands: [] },
  ])
  expect(await global('ja')).toMatchObject({ commands: ['開く'] })
})

test('a profile can be shared by links, and made from a few words', async () => {
  const generated = dataOf(
    await ada.profiles.generateUserDeviceProfile({
      appName: 'Firefox',
      description: 'I want to print and make it bold',
      inputKinds: ['voice', 'hotkey', 'head'],
      isDefaultBindingsIncluded: true,
      defaultLocale: 'en-gb',
      platform: 'MacOS',
    }),
  )
  const phrases = generated.configuration.macros.flatMap(({ commands }) => commands)
  expect(phrases).toEqual(expect.arrayContaining(['new tab', 'print', 'bold', 'head_tilt_left']))
  expect(phrases).not.toContain('smile')
  expect(generated.configuration.hotkeys).toHaveLength(generated.configuration.macros.length)
  expect(generated.configuration.commandKeyMappings).toContainEqual({ key: 'enter', commands: ['enter'] })
  expect(generated.configuration.associatedPrograms).toEqual(['Firefox'])
  const id = generated.id ?? ''
  const share = dataOf(await ada.profiles.shareProfile(id, { isSingleUse: true, isPublic: true }))
  expect(share.accessCode).not.toBe('')

  const [ben, eve] = [await signUp(cloud, 'ben@example.com'), await signUp(cloud, 'eve@example.com')]
  const opens = async (person: Person, accessCode = share.accessCode) =>
    (await person.profiles.openSharedProfile(accessCode)).data?.name
  expect([await opens(ada), await opens(ben), await opens(ben), await opens(eve)]).toEqual([
    'Firefox',
    'Firefox',
    'Firefox',
    undefined,
  ])
  const past = { expirationDate: '2026-01-01T00:00:00Z', isSingleUse: false, isPublic: true }
  const expired = dataOf(await ada.profiles.shareProfile(id, past))
  expect(await opens(ben, expired.accessCode)).toBeUndefined()

  await ada.profiles.disableProfileShare(share.id)
  expect(dataOf(await ada.profiles.getProfileShares(id))).toEqual([{ ...share, isDisabled: true }, expired])
  expect(await opens(ben)).toBeUndefined()
})
