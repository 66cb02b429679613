import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type MemberRight, type MemberRole, memberRights } from '#shared/cloud'
import type { ProfileUpdateModel } from '#shared/devices'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../index.ts'
import {
  findInvitation,
  joinOrganization,
  makeOrganization,
  type Person,
  setOrganizationRules,
  signUp,
} from '../testing/index.ts'

const DAY = 24 * 60 * 60_000

let dataFolder: string
let cloud: Cloud
let now: number
let ada: Person
let id: string

const roleWith = (...rights: MemberRight[]) =>
  Object.fromEntries(memberRights.map((right) => [right, rights.includes(right)])) as MemberRole

const codeFor = async (email: string) =>
  new URL((await findInvitation(cloud, email)) ?? 'none:').searchParams.get('code') ?? ''

const invite = (email: string, ...rights: MemberRight[]) =>
  ada.organizations.createInvite(id, { email, ...roleWith(...rights) })

/** Somebody with a new account who has followed their invitation. */
const joined = async (email: string, ...rights: MemberRight[]) => {
  const person = await signUp(cloud, email)
  const { id: memberId } = await joinOrganization(cloud, ada, id, person, roleWith(...rights))
  return { ...person, memberId }
}

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'cloud-organizations-'))
  now = Date.parse('2026-01-05T10:00:00Z')
  cloud = await startCloud({ port: 0, dataFolder, clock: () => now })
  ada = await signUp(cloud)
  id = (await makeOrganization(cloud, ada, 'Riverside')).organizationId
})
afterEach(async () => {
  await cloud.close()
  removeFolder(dataFolder)
})

test('organizations are made for people who are there, and by no other page than ours', async () => {
  const make = (name: string, owner: string, Origin: string) =>
    fetch(`${cloud.url}/organizations/new`, {
      method: 'POST',
      body: new URLSearchParams({ name, owner }),
      headers: { Origin },
    })
  expect((await make('Nobody’s', 'nobody@example.com', cloud.url)).status).toBe(400)
  await make('Smuggled', 'ada@example.com', 'https://elsewhere.example')
  const { data = [] } = await ada.organizations.getMemberships()
  expect(data).toMatchObject([{ isAdmin: true, organization: { name: 'Riverside' } }])
})

test('an invitation takes in whom it was written to, once', async () => {
  expect((await invite('ben@example.com', 'canViewMembers')).resultType).toBe('Ok')
  const code = await codeFor('ben@example.com')
  const [ben, eve] = [await signUp(cloud, 'ben@example.com'), await signUp(cloud, 'eve@example.com', 'de')]
  expect(await eve.organizations.acceptInvite(code)).toMatchObject({
    resultType: 'Invalid',
    errors: ['Diese Einladung gilt für eine andere E-Mail-Adresse.'],
  })
  expect(await ben.organizations.acceptInvite('guess')).toMatchObject({ resultType: 'Invalid' })
  // Looking at it leaves it open, and is for nobody else either.
  expect((await ben.organizations.getInvitingOrganization(code)).data).toEqual({
    id,
    name: 'Riverside',
    senderEmail: 'ada@example.com',
  })
  expect((await eve.organizations.getInvitingOrganization(code)).resultType).toBe('Invalid')
  expect((await ben.organizations.getMemberships()).data).toEqual([])
  expect(await ben.organizations.acceptInvite(code)).toMatchObject({
    resultType: 'Ok',
    data: { canViewMembers: true, canInviteMembers: false, organization: { name: 'Riverside' } },
  })
  expect(await ben.organizations.acceptInvite(code)).toMatchObject({ resultType: 'Invalid' })
  expect((await ada.organizations.getInvites(id)).data).toEqual([])
  expect((await ben.account.getCurrentUser()).data?.hasNoOrgMemberships).toBe(false)
})

test('an invitation that was withdrawn or is too old leads nowhere, and can be written anew', async () => {
  const { data } = await invite('ben@example.com')
  const ben = await signUp(cloud, 'ben@example.com')
  const withdrawn = await codeFor('ben@example.com')
  expect(await invite('Ben@example.com'), 'One is open').toMatchObject({ resultType: 'Invalid' })
  await ada.organizations.deleteInvite(id, data?.id ?? '')
  expect(await ben.organizations.acceptInvite(withdrawn)).toMatchObject({ resultType: 'Invalid' })

  await invite('ben@example.com')
  const old = await codeFor('ben@example.com')
  now += 8 * DAY
  const benLater = await ben.again()
  expect(await benLater.organizations.acceptInvite(old)).toMatchObject({ resultType: 'Invalid' })
  ada = await ada.again()
  expect((await invite('ben@example.com')).resultType).toBe('Ok')
})

test('a role allows what it says and gives nobody more than its owner has', async () => {
  const ben = await joined('ben@example.com', 'canChangeMemberPermissions', 'canViewMembers')
  const cleo = await joined('cleo@example.com')
  const dan = await joined('dan@example.com', 'canInviteMembers', 'canRemoveMembers')
  const [first] = (await ada.organizations.getMemberships()).data ?? []
  const adaId = first?.id ?? ''
  const organization = first?.organization
  if (!organization) throw new Error('Ada has no organization')

  const refused: [what: string, answer: Promise<{ resultType: string }>][] = [
    ['Cleo sees nobody', cleo.organizations.getMembers(id)],
    ['Cleo invites nobody', cleo.organizations.createInvite(id, { email: 'x@example.com', ...roleWith() })],
    ['Cleo changes no name', cleo.organizations.updateOrganization(id, { ...organization, name: 'Hers' })],
    ['Ben makes no admin', ben.organizations.updateMemberRole(id, ben.memberId, roleWith('isAdmin'))],
    [
      'Ben gives no right that he lacks',
      ben.organizations.updateMemberRole(id, cleo.memberId, roleWith('canRemoveMembers')),
    ],
    ['Ben leaves admins alone', ben.organizations.updateMemberRole(id, adaId, roleWith())],
    [
      'Dan invites nobody who may do more',
      dan.organizations.createInvite(id, { email: 'x@example.com', ...roleWith('canViewMembers') }),
    ],
    ['Dan removes no admin', dan.organizations.removeMember(id, adaId)],
    ['The last admin stays one', ada.organizations.updateMemberRole(id, adaId, roleWith())],
    ['The last admin stays', ada.organizations.removeMember(id, adaId)],
  ]
  for (const [what, answer] of refused) expect((await answer).resultType, what).toBe('Invalid')

  await ben.organizations.updateMemberRole(id, cleo.memberId, roleWith('canViewMembers'))
  expect((await cleo.organizations.getMembers(id)).data).toHaveLength(4)
  await dan.organizations.removeMember(id, cleo.memberId)
  expect((await cleo.organizations.getMemberships()).data).toEqual([])
  expect((await cleo.organizations.getMembers(id)).resultType).toBe('NotFound')
})

test('everybody can leave; with the last member the organization ends', async () => {
  const ben = await joined('ben@example.com')
  const cleo = await joined('cleo@example.com')
  const adaId = (await ada.organizations.getMemberships()).data?.[0]?.id ?? ''
  expect((await ben.organizations.removeMember(id, cleo.memberId)).resultType).toBe('Invalid')
  for (const { organizations, memberId } of [ben, cleo]) {
    expect((await ada.organizations.removeMember(id, adaId)).resultType).toBe('Invalid')
    expect((await organizations.removeMember(id, memberId)).resultType).toBe('Ok')
    expect((await organizations.getMemberships()).data).toEqual([])
  }
  const dan = await signUp(cloud, 'dan@example.com')
  await invite('dan@example.com')
  expect((await ada.organizations.removeMember(id, adaId)).resultType).toBe('Ok')
  expect((await dan.organizations.acceptInvite(await codeFor('dan@example.com'))).resultType).toBe('Invalid')
})

test('long lists come in pages, and what is searched for in any of them', async () => {
  for (const name of ['ben', 'cleo', 'dan']) await invite(`${name}@example.com`)
  const emails = async (query: object) =>
    (await ada.organizations.getInvites(id, query)).data?.map(({ email }) => email.split('@')[0])
  expect(await emails({ searchText: '', skip: 1, take: 51 })).toEqual(['cleo', 'ben'])
  expect(await emails({ searchText: 'DAN', skip: 0, take: 51 })).toEqual(['dan'])
})

test('what an admin lets members do is theirs until it is taken away, and no member can change it', async () => {
  const ben = await joined('ben@example.com')
  const now = async () => (await ben.organizations.getMemberships()).data?.[0]
  await setOrganizationRules(cloud, id, {
    forbids: ['allowPublicSkills'],
    blocked: { Calculator: 'Use the till.', ' ': '' },
    rights: { [ben.memberId]: ['canUseExternalSkills'] },
  })
  expect(await now()).toMatchObject({
    canUseExternalSkills: true,
    canShareSkillsWithOrganization: false,
    organization: {
      allowPublicSkills: false,
      allowPublicMcpServers: true,
      automationRules: [{ ruleType: 'Block', appOrDomainName: 'Calculator', rulePrompt: 'Use the till.' }],
    },
  })
  const organization = (await now())?.organization
  if (!organization) throw new Error('Ben has no organization')
  const all = { ...organization, allowPublicSkills: true, automationRules: [] }
  await ben.organizations.updateOrganization(id, all)
  // Norvanta has no page for it either, so that an old one that saves a name doesn't undo it.
  await ada.organizations.updateOrganization(id, all)
  expect((await now())?.organization).toMatchObject(organization)
  await setOrganizationRules(cloud, id, {})
  expect(await now()).toMatchObject({ canUseExternalSkills: false, organization: { automationRules: [] } })
})

test('app controls of an organization are seen and changed by those whom their role allows it', async () => {
  const ben = await joined('ben@example.com', 'canAccessOrganizationProfiles')
  const cleo = await joined('cleo@example.com')
  const controls: ProfileUpdateModel = {
    name: 'Reception',
    description: '',
    profileType: 'Default',
    configuration: { macros: [] },
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
    organizationId: id,
  }
  expect((await ben.profiles.createProfile(controls)).resultType).toBe('Invalid')
  const english = (await ada.profiles.createProfile({ ...controls, deviceProfileGroupId: 'desk' })).data
  const german = { name: 'Empfang', defaultLocale: 'de', deviceProfileGroupId: 'desk' } as const
  const other = (await ada.profiles.createProfile({ ...controls, ...german })).data
  const seenBy = async (person: Person) =>
    (await person.profiles.getDeviceProfiles()).data?.filter(({ organizationId }) => organizationId === id)
  expect((await seenBy(ben))?.[0]).toMatchObject({
    id: english?.id,
    deviceProfileGroup: [
      { profileId: english?.id, locale: 'en-us' },
      { profileId: other?.id, locale: 'de' },
    ],
  })
  expect(await seenBy(cleo)).toEqual([])

  const profileId = english?.id ?? ''
  expect((await ben.profiles.updateProfile(profileId, controls)).resultType).toBe('Invalid')
  expect((await cleo.profiles.updateProfile(profileId, controls)).resultType).toBe('NotFound')
  const { organizationId: _, ...renamed } = { ...controls, name: 'Front desk' }
  await ada.profiles.updateProfile(profileId, renamed)
  expect((await seenBy(ben))?.map(({ name }) => name)).toEqual(['Front desk', 'Empfang'])
  await ada.organizations.updateMemberRole(id, ben.memberId, roleWith())
  expect(await seenBy(ben)).toEqual([])
})
