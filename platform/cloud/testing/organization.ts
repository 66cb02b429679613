import type { OrganizationMembership } from '#shared/cloud'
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
