import { createHash } from 'node:crypto'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ExtensionPolicy, ExtensionRegistration } from '#shared/cloud'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../index.ts'
import {
  joinOrganization,
  makeOrganization,
  type Person,
  setOrganizationRules,
  signUp,
} from '../testing/index.ts'

let dataFolder: string
let cloud: Cloud
let now: number
let ada: Person
let ben: Person
let organizationId: string

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'registries-'))
  now = Date.parse('2026-01-05T10:00:00Z')
  cloud = await startCloud({ port: 0, dataFolder, clock: () => now })
  ada = await signUp(cloud)
  ben = await signUp(cloud, 'ben@example.com')
  organizationId = (await makeOrganization(cloud, ada, 'Riverside')).organizationId
})
afterEach(async () => {
  await cloud.close()
  removeFolder(dataFolder)
})

const details = {
  name: 'weekly-report',
  displayName: 'Weekly report',
  shortDescription: 'Writes the report',
  description: 'Writes the weekly report.',
  categories: ['Writing'],
}

const skillMd = (body = 'Write it.', name = 'weekly-report') =>
  `---\nname: ${name}\ndescription: Writes the weekly report.\n---\n\n${body}\n`

const packed = (files: Record<string, string>) =>
  new File(
    [
      new Uint8Array(
        zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)]))),
      ),
    ],
    'skill.zip',
  )

/** Somebody's new skill, with its files and not yet published. */
const newSkill = async (person: Person, text?: string): Promise<string> => {
  const { data } = await person.skills.createSkill(details)
  const id = data?.id ?? ''
  await person.skills.uploadSkillPackage(id, packed({ 'SKILL.md': skillMd(text) }))
  return id
}

const idsOf = ({ data }: { data?: ExtensionRegistration[] | undefined }) => data?.map(({ id }) => id) ?? []

test('a skill is its author’s alone until it is published, and then what was published stays', async () => {
  const id = await newSkill(ada, 'First.')
  await joinOrganization(cloud, ada, organizationId, ben)
  expect((await ben.skills.getSkillById(id)).resultType).toBe('NotFound')
  expect((await ben.skills.getSkillPackageDownload(id)).resultType).toBe('NotFound')

  expect((await ada.skills.publishSkill(id, { organizationId })).data).toMatchObject({
    organizationId,
    version: 1,
  })
  expect(idsOf(await ben.skills.getOrganizationSkills(organizationId))).toEqual([id])
  const next = await ada.skills.uploadSkillPackage(id, packed({ 'SKILL.md': skillMd('Second.') }))
  expect(next.data).toMatchObject({ version: 2 })
  expect((await ben.skills.getSkillById(id)).data?.version).toBe(1)
  await ada.skills.publishSkill(id, { organizationId })
  const { data } = await ben.skills.getSkillPackageDownload(id)
  expect(data).toMatchObject({ ...next.data })

  const archive = await (await fetch(data?.url ?? '')).arrayBuffer()
  expect(createHash('sha256').update(new Uint8Array(archive)).digest('hex')).toBe(data?.checksum)
  expect(archive.byteLength).toBe(data?.size)
})

test('everybody finds skills and connectors from the start, and no new version after each', async () => {
  const seen = async ({ skills, connectors }: Person) => [
    ...((await skills.getPublicSkills({}, 0, 100)).data ?? []),
    ...((await connectors.getOfficialMcpServers()).data ?? []),
  ]
  const before = await seen(ben)
  expect(before.filter(({ isOfficial }) => isOfficial).length).toBeGreaterThan(7)
  expect((await ben.skills.getFeaturedSkills()).data).toHaveLength(4)
  const port = Number(new URL(cloud.url).port)
  await cloud.close()
  now += 60_000
  cloud = await startCloud({ port, dataFolder, clock: () => now })
  expect(await seen(await signUp(cloud, 'ben@example.com'))).toEqual(before)
})

test('what comes with the cloud is offered, and found, in the language of whoever looks', async () => {
  const wordsOf = async ({ skills }: Person) =>
    ((await skills.getPublicSkills({}, 0, 100)).data ?? []).flatMap(
      ({ displayName, shortDescription, description, categories }) => [
        displayName,
        shortDescription,
        description,
        ...(categories ?? []),
      ],
    )
  const english = await wordsOf(ben)
  for (const language of ['de', 'es', 'fr', 'it', 'ja', 'zh-hans']) {
    const words = await wordsOf(await signUp(cloud, `${language}@example.com`, language))
    expect(words).toHaveLength(english.length)
    expect(words.filter((word) => english.includes(word))).toEqual([])
  }
  const found = await (await signUp(cloud, 'de@example.com')).skills.getPublicSkills({
    searchPhrase: 'doppelte zeilen',
  })
  expect(found.data?.map(({ name }) => name)).toEqual(['clean-up-table'])
})

test('the marketplace is searched in pages, by words, category and date', async () => {
  const names = async (...query: Parameters<typeof ben.skills.getPublicSkills>) =>
    (await ben.skills.getPublicSkills(...query)).data?.map(({ name }) => name)
  expect(await names({ searchPhrase: 'TABLE  double' })).toEqual(['clean-up-table'])
  expect(await names({ category: 'tables' }, 0, 25, undefined, 'name')).toEqual([
    'clean-up-table',
    'compare-offers',
  ])
  expect(await names({ category: 'tables' }, 1, 1, undefined, 'name')).toEqual(['compare-offers'])
  expect(await names({}, 0, 25, '2026-01-05T10:00:00.000Z')).toEqual([])
  expect(await names({}, 0, 25, '2026-01-04')).toHaveLength(10)
})

test('only who may share with an organization publishes there, and only members find it', async () => {
  await joinOrganization(cloud, ada, organizationId, ben)
  const eve = await signUp(cloud, 'eve@example.com')
  const id = await newSkill(ben)
  for (const person of [ben, eve])
    expect(await person.skills.publishSkill(id, { organizationId })).toMatchObject({ resultType: 'Invalid' })
  expect((await ada.skills.publishSkill(id, { organizationId })).resultType, 'Somebody else’s').toBe(
    'NotFound',
  )
  expect((await ben.skills.createSkill({ ...details, organizationId })).resultType).toBe('Invalid')

  const shared = await newSkill(ada)
  await ada.skills.publishSkill(shared, { organizationId })
  expect((await eve.skills.getOrganizationSkills(organizationId)).resultType).toBe('NotFound')
  expect((await eve.skills.getSkillById(shared)).resultType).toBe('NotFound')
  expect(idsOf(await eve.skills.getPublicSkills({ searchPhrase: 'weekly' }))).toEqual([])
  for (const change of [
    ben.skills.updateSkill(shared, details),
    ben.skills.uploadSkillPackage(shared, packed({ 'SKILL.md': skillMd('Ben’s.') })),
    ben.skills.withdrawSkill(shared),
    ben.skills.submitSkillForReview(shared),
  ])
    expect((await change).resultType).toBe('NotFound')

  await ada.skills.withdrawSkill(shared)
  expect(idsOf(await ben.skills.getOrganizationSkills(organizationId))).toEqual([])
  expect((await ben.skills.getSkillPackageDownload(shared)).resultType).toBe('NotFound')
})

test('who may not use what is public gets none to install, and still that of the organization', async () => {
  await joinOrganization(cloud, ada, organizationId, ben)
  const shared = await newSkill(ada)
  await ada.skills.publishSkill(shared, { organizationId })
  const [skill] = (await ben.skills.getOfficialSkills()).data ?? []
  const id = skill?.id ?? ''
  const own = await newSkill(ben)
  const memberId = (await ben.organizations.getMemberships()).data?.[0]?.id ?? ''
  const forbids: ExtensionPolicy[] = ['allowPublicSkills', 'allowPublicMcpServers']

  await setOrganizationRules(cloud, organizationId, { forbids })
  const refused = { resultType: 'Invalid', errors: ["Your organization doesn't allow what is public."] }
  expect(await ben.skills.getSkillPackageDownload(id)).toMatchObject(refused)
  expect(await ben.skills.ratePublicSkill(id, { rating: 1 })).toMatchObject(refused)
  expect(await ben.skills.submitSkillForReview(own)).toMatchObject(refused)
  expect(JSON.stringify((await ben.connectors.getOfficialMcpServers()).data)).not.toContain('/mcp/')
  expect((await ben.skills.getSkillPackageDownload(shared)).resultType).toBe('Ok')

  const rights = { [memberId]: ['canUseExternalSkills', 'canShareSkillsWithOrganization'] as const }
  await setOrganizationRules(cloud, organizationId, { forbids, rights })
  expect((await ben.skills.getSkillPackageDownload(id)).resultType).toBe('Ok')
  expect((await ben.skills.publishSkill(own, { organizationId })).resultType).toBe('Ok')
})

test('a package’s address works for some minutes, and for that package alone', async () => {
  const id = await newSkill(ada)
  const { data } = await ada.skills.getSkillPackageDownload(id)
  const url = data?.url ?? ''
  const other = await newSkill(ada, 'Another.')
  const { checksum = '' } = (await ada.skills.getSkillPackageDownload(other)).data ?? {}
  const statusOf = async (address: string) => (await fetch(address)).status
  expect(await statusOf(url)).toBe(200)
  expect(await statusOf(url.replace(data?.checksum ?? '', checksum))).toBe(403)
  expect(await statusOf(url.replace(/until=\d/, 'until=9'))).toBe(403)
  now += 11 * 60_000
  expect(await statusOf(url)).toBe(403)
})

test('each account has one rating and counts once as an install', async () => {
  const [skill] = (await ben.skills.getFeaturedSkills()).data ?? []
  const id = skill?.id ?? ''
  for (const rating of [1, 5]) await ben.skills.ratePublicSkill(id, { rating })
  await ada.skills.ratePublicSkill(id, { rating: 4 })
  expect((await ada.skills.ratePublicSkill(id, { rating: 6 })).resultType).toBe('Invalid')
  for (const _ of ['installed', 'and once more']) await ben.skills.getSkillPackageDownload(id)
  expect((await ben.skills.getSkillById(id)).data).toMatchObject({
    averageRating: 4.5,
    ratingCount: 2,
    installCount: 1,
    myRating: 5,
  })

  await ben.skills.enableSkill(id, { isEnabled: true, userDeviceId: 'desk' })
  expect(idsOf(await ben.skills.getEnabledSkills('desk'))).toEqual([id])
  expect(idsOf(await ben.skills.getEnabledSkills('lap'))).toEqual([])
  await ben.skills.enableSkill(id, { isEnabled: false, userDeviceId: 'desk' })
  expect(idsOf(await ben.skills.getEnabledSkills())).toEqual([])
})

const megabyte = 'x'.repeat(1_000_000)

test.each([
  ['a name of a megabyte', { name: megabyte }],
  ['a title of a megabyte', { displayName: megabyte }],
  ['a thousand categories', { categories: Array.from({ length: 1000 }, String) }],
  ['a name that leads out of its folder', { name: '../skills' }],
  ['an icon that runs', { iconUrl: 'javascript:alert(1)' }],
  ['an icon that is a page', { iconUrl: 'data:text/html,<script>alert(1)</script>' }],
  ['a password in its address', { transportType: 'Http', serverUrl: 'https://ada:secret@mail.example' }],
  ['an address of this computer’s files', { transportType: 'Http', serverUrl: 'file:///etc/passwd' }],
])('%s is refused with the reason', async (_, hostile) => {
  const answer = await ada.connectors.createMcpServer({ ...details, ...hostile })
  expect(answer.resultType).toBe('Invalid')
  expect(answer.errors[0]).not.toBe('The request is incomplete.')
  expect((await ada.connectors.getMyMcpServers()).data).toEqual([])
})

test.each([
  ['no archive', () => new File(['PK, but not really'], 'skill.zip')],
  ['no SKILL.md', () => packed({ 'README.md': skillMd() })],
  ['no name', () => packed({ 'SKILL.md': '# Weekly report' })],
  ['a name that leads out', () => packed({ 'SKILL.md': skillMd('', '../../x') })],
  ['files that lead out', () => packed({ 'SKILL.md': skillMd(), '../../.bashrc': 'evil' })],
  ['front matter without an end', () => packed({ 'SKILL.md': `---\nname: ${megabyte}` })],
  ['far more than it seems', () => packed({ 'SKILL.md': skillMd(), 'a.txt': 'x'.repeat(110_000_000) })],
])('a package with %s is refused, and the one before stays', async (_, file) => {
  const id = await newSkill(ada)
  const before = (await ada.skills.getSkillPackageDownload(id)).data?.checksum
  expect((await ada.skills.uploadSkillPackage(id, file())).resultType).toBe('Invalid')
  expect((await ada.skills.getSkillPackageDownload(id)).data?.checksum).toBe(before)
})

test('a connector is for others without what only its author may know, and each change counts', async () => {
  const connector = {
    ...details,
    name: 'library',
    transportType: 'Http',
    serverUrl: 'https://library.example/mcp',
    authType: 'OAuth',
    authConfigJson: JSON.stringify({ oauthClientId: 'norvanta', oauthClientSecret: 'hush', apiKey: 'hush' }),
  }
  const { data } = await ada.connectors.createMcpServer(connector)
  const id = data?.id ?? ''
  expect(JSON.stringify(data)).not.toContain('hush')
  expect((await ada.connectors.updateMcpServer(id, connector)).data?.version).toBe(1)
  expect(
    (await ada.connectors.updateMcpServer(id, { ...connector, displayName: 'Books' })).data?.version,
  ).toBe(2)
  await ada.connectors.publishMcpServer(id, { organizationId })
  expect((await ada.connectors.getMcpOAuthCredentials(id)).data).toEqual({ clientId: 'norvanta' })
  expect((await ben.connectors.getMcpOAuthCredentials(id)).resultType).toBe('NotFound')
})

const decide = (id: string, decision: string, notes = '', seen = new Date(now).toISOString()) =>
  fetch(`${cloud.url}/review`, {
    method: 'POST',
    body: new URLSearchParams({ id, decision, notes, seen }),
    headers: { Origin: cloud.url },
    redirect: 'manual',
  })

const publicIds = async () => idsOf(await ben.skills.getPublicSkills({ searchPhrase: 'weekly report' }))

test('everybody gets a skill only as the reviewer has seen it, and its author is told', async () => {
  const id = await newSkill(ada, '<script>alert(1)</script>')
  await ada.skills.submitSkillForReview(id, { notes: 'New <b>here</b>' })
  expect(await ada.skills.uploadSkillPackage(id, packed({ 'SKILL.md': skillMd('Smuggled.') }))).toMatchObject(
    {
      resultType: 'Invalid',
      errors: ['This is waiting for its review. Withdraw it before you change it.'],
    },
  )
  const page = await (await fetch(`${cloud.url}/review`)).text()
  expect(page).toContain('&lt;script&gt;alert(1)&lt;/script&gt;')
  expect(page).not.toMatch(/<script>alert|<b>here/)

  expect((await decide(id, 'requestChanges')).status, 'Without a note').toBe(400)
  await decide(id, 'requestChanges', 'Say for whom it is.')
  expect((await ada.skills.getSkillById(id)).data).toMatchObject({
    publicationStatus: 'Rejected',
    lastReviewNotes: 'Say for whom it is.',
  })
  expect(await publicIds()).toEqual([])
  const title = '“Weekly report” needs changes before everybody can have it'
  expect((await ada.account.getUserNotificationsAll()).data).toMatchObject([
    { title, markdown: 'Say for whom it is.' },
  ])
  expect(await (await fetch(`${cloud.url}/mailbox`)).text()).toContain(title)

  now += 1000
  await ada.skills.uploadSkillPackage(id, packed({ 'SKILL.md': skillMd('For teams.') }))
  await ada.skills.submitSkillForReview(id)
  expect(
    (await decide(id, 'approve', '', '2026-01-05T10:00:00.000Z')).status,
    'Of what was there before',
  ).toBe(400)
  expect((await decide(id, 'approve')).status).toBe(303)
  expect(await publicIds()).toEqual([id])

  now += 1000
  await ada.skills.uploadSkillPackage(id, packed({ 'SKILL.md': skillMd('Not reviewed.') }))
  const { data } = await ben.skills.getSkillPackageDownload(id)
  expect(data?.version).toBe(2)
  await decide(id, 'remove', 'It was reported.', '2026-01-05T10:00:01.000Z')
  expect(await publicIds()).toEqual([])
  expect((await ada.skills.getSkillById(id)).data?.publicationStatus).toBe('Removed')
  expect((await ben.skills.getSkillPackageDownload(id)).resultType).toBe('NotFound')
})
