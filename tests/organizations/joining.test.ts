import { afterAll, expect, test } from 'vitest'
import { findInvitation, makeOrganization } from '../../platform/cloud/testing/index.ts'
import {
  connectedComputer,
  createAccount,
  eventually,
  installSignedIn,
  type Norvanta,
  signOut,
} from '../harness/index.ts'

let norvanta: Norvanta | undefined
afterAll(() => norvanta?.uninstall())

// Two people sign in, one after another.
const timeout = 300_000

test('Somebody who is invited by mail makes an account, joins, and sees what they may, as long as they may', {
  timeout,
}, async () => {
  const { norvanta: machine, person: ada } = await installSignedIn()
  norvanta = machine
  const { cloud } = norvanta
  await norvanta.start()
  const page = await norvanta.window()
  await connectedComputer(ada)
  const { organizationId } = await makeOrganization(cloud, ada, 'Riverside')

  await page.getByRole('menuitem', { name: 'Organizations' }).click()
  await page.getByRole('link', { name: 'Riverside' }).click()
  await page.getByRole('link', { name: 'View All Invites' }).click()
  await page.getByRole('button', { name: 'Add a Member' }).click()
  await page.getByLabel('Email').fill('ben@example.com')
  await page.getByRole('switch', { name: 'View Members' }).press('Space')
  await page.getByRole('button', { name: 'Send Invite' }).click()
  await page.getByRole('heading', { name: 'ben@example.com' }).waitFor()
  const link = (await findInvitation(cloud, 'ben@example.com')) ?? ''
  await signOut(norvanta)

  // What Ben finds in his browser leads into the application, where he has no account yet.
  const way = /href="([a-z]+:\/\/org-invite[^"]+)"/.exec(await (await fetch(link)).text())?.[1] ?? ''
  await norvanta.openLink(way)
  await eventually('The link waits for a sign-in', () =>
    page.evaluate("sessionStorage.getItem('followedLink')"),
  )
  await createAccount(norvanta, 'Ben', 'ben@example.com')
  await page.getByText('ada@example.com invites you to the organization “Riverside”.').waitFor()
  expect((await ada.organizations.getMembers(organizationId)).data).toHaveLength(1)
  await page.getByRole('button', { name: 'Join' }).click()
  await page.getByRole('heading', { name: 'Welcome to the team.' }).waitFor()
  await page.getByRole('button', { name: 'View your new organization' }).click()
  await page.getByRole('link', { name: 'Riverside' }).click()
  await page.getByRole('link', { name: 'View Members' }).waitFor()
  expect(await page.getByRole('link', { name: 'View All Invites' }).count()).toBe(0)

  // Ada changes at home what Ben may do, and he sees it at once.
  const members = (await ada.organizations.getMembers(organizationId)).data ?? []
  const ben = members.find(({ user }) => user.email === 'ben@example.com')
  if (!ben) throw new Error('Ben has not joined')
  await ada.organizations.updateMemberRole(organizationId, ben.id, { ...ben, canInviteMembers: true })
  await page.getByRole('link', { name: 'View All Invites' }).waitFor()
  await ada.organizations.removeMember(organizationId, ben.id)
  await page.getByText('You are no longer a member of Riverside.').waitFor()
  // He is led home, where a newcomer is introduced to Norvanta first.
  await page.getByRole('heading', { name: /Norvanta/ }).waitFor()
  await page.getByRole('menuitem', { name: 'Organizations' }).waitFor({ state: 'detached' })

  await norvanta.openLink(way)
  await page.getByText('This invitation has been used or withdrawn.').waitFor()
  await page.getByRole('button', { name: 'Back to the homepage' }).click()
  expect((await ada.organizations.getMembers(organizationId)).data).toHaveLength(1)
})
