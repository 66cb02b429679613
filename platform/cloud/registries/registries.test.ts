import { createHash } from 'node:crypto'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type ExtensionRegistration, type MemberRole, roleWithAll } from '#shared/cloud'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../index.ts'
import { findInvitation, makeOrganization, type Person, signUp } from '../testing/index.ts'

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

const joinAs = async (person: Person, email: string, role: MemberRole = roleWithAll(false)) => {
  await ada.organizations.createInvite(organizationId, { email, ...role })
  const link = await findInvitation(cloud, email)
  await person.organizations.acceptInvite(new URL(link ?? 'none:').searchParams.get('code') ?? '')
}

const idsOf = ({ data }: { data?: ExtensionRegistration[] | undefined }) => data?.map(({ id }) => id) ?? []

test('a skill is its author’s alone until it is published, and then what was published stays', async () => {
  const id = await newSkill(ada, 'First.')
  await joinAs(ben, 'ben@example.com')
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

test('everybody finds skills and connectors from the start', async () => {
  const { data = [] } = await ben.skills.getOfficialSkills()
  expect(data.length).toBeGreaterThan(5)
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
