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
