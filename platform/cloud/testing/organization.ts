import {
  type ExtensionPolicy,
  type ExtensionRight,
  extensionPolicies,
  type OrganizationMembership,
  roleWithAll,
} from '#shared/cloud'
import type { Cloud } from '../index.ts'
import type { Person } from './person.ts'

/** Makes an organization on the cloud's page, for somebody who becomes its first admin. */
export const makeOrganization = async (
  { url }: Cloud,
  owner: Person,
  name: string,
): Promise<OrganizationMembership> => {
  const { data } = await owner.account.getCurrentUser()
  await fetch(`${url}/organizations/new`, {
    method: 'POST',
    body: new URLSearchParams({ name, owner: data?.email ?? '' }),
    headers: { Origin: url },
  })
  const memberships = (await owner.organizations.getMemberships()).data ?? []
  const made = memberships.find(({ organization }) => organization.name === name)
  if (!made) throw new Error('No organization was made')
  return made
}

/** The link in the newest mail to this address; none when nobody has written to it. */
export const findInvitation = async ({ url }: Cloud, email: string): Promise<string | undefined> => {
  const page = await fetch(`${url}/mailbox`, { headers: { 'Accept-Language': 'en' } })
  const mail = (await page.text()).split('<article').find((part) => part.includes(`To ${email}`))
  return /href="([^"]+org-invite[^"]+)"/.exec(mail ?? '')?.[1]
}

/** Has somebody follow the invitation of an admin. */
export const joinOrganization = async (
  cloud: Cloud,
  { organizations }: Person,
  organizationId: string,
  person: Person,
  role = roleWithAll(false),
): Promise<OrganizationMembership> => {
  const email = (await person.account.getCurrentUser()).data?.email ?? ''
  await organizations.createInvite(organizationId, { email, ...role })
  const link = new URL((await findInvitation(cloud, email)) ?? 'none:')
  const { data } = await person.organizations.acceptInvite(link.searchParams.get('code') ?? '')
  if (!data) throw new Error(`${email} has not joined`)
  return data
}

interface Rules {
  readonly forbids?: readonly ExtensionPolicy[]
  /** Programs and sites from which the assistant keeps away, each with the reason. */
  readonly blocked?: Readonly<Record<string, string>>
  /** By the id of a membership. */
  readonly rights?: Readonly<Record<string, readonly ExtensionRight[]>>
}

/** Sends the cloud's page with the rules of an organization, filled in like this. */
export const setOrganizationRules = async (
  { url }: Cloud,
  organizationId: string,
  { forbids = [], blocked = {}, rights = {} }: Rules,
): Promise<void> => {
  const fields = new URLSearchParams()
  for (const policy of extensionPolicies) if (!forbids.includes(policy)) fields.set(policy, 'on')
  for (const [index, [name, reason]] of Object.entries(blocked).entries()) {
    fields.set(`app-${index}`, name)
    fields.set(`reason-${index}`, reason)
  }
  for (const [id, names] of Object.entries(rights))
    for (const name of names) fields.set(`${id} ${name}`, 'on')
  await fetch(`${url}/organizations/rules?id=${organizationId}`, {
    method: 'POST',
    body: fields,
    headers: { Origin: url },
  })
}
