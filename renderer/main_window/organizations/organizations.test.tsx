// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useProfilesStore } from '#renderer/controls'
import { showPages } from '#renderer/design-system/testing'
import { useCurrentUserStore, useOrganizationStore } from '#renderer/session'
import { FakeBridge, FakeCloud, loadPages, sampleProfile } from '#renderer/testing'
import {
  ApiResult,
  type MemberRight,
  memberRights,
  type OrganizationInvite,
  type OrganizationMember,
  type OrganizationMembership,
  organizationEndpoints,
  roleWithAll,
} from '#shared/cloud'
import { invitationRoutes, organizationRoutes } from './routes.ts'

await loadPages([...organizationRoutes, ...invitationRoutes])

const roleWith = (...rights: MemberRight[]) => ({
  ...roleWithAll(false),
  ...Object.fromEntries(rights.map((right) => [right, true])),
})
const member = (name: string, ...rights: MemberRight[]): OrganizationMember => ({
  ...roleWith(...rights),
  id: name,
  organizationId: 'school',
  user: { email: `${name}@example.com` },
})
const invite = (name: string): OrganizationInvite => ({
  ...roleWith(),
  id: name,
  organizationId: 'school',
  email: `${name}@example.com`,
  expirationDate: new Date(Date.now() + 3 * 24 * 60 * 60_000).toISOString(),
})

let cloud: FakeCloud
let router: ReturnType<typeof showPages>

const open = (page: string, ...rights: MemberRight[]) => {
  const organization = { id: 'school', name: 'Riverside', maxMembers: 50 }
  const membership: OrganizationMembership = { ...member('me', ...rights), organization }
  useOrganizationStore.getState().takeMemberships([membership])
  const routes = [{ path: '/', element: 'Home' }, ...organizationRoutes, ...invitationRoutes]
  router = showPages(routes, page)
}
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))
/** Presses a button that stands beside somebody. */
const pressFor = async (email: string, name: string) => {
  const person = (await screen.findByRole('heading', { name: email })).closest('li')
  if (person) fireEvent.click(within(person).getByRole('button', { name }))
}
const write = (name: string, value: string) =>
  fireEvent.change(screen.getByRole('textbox', { name }), { target: { value } })
const switches = () =>
  within(screen.getByRole('dialog'))
    .getAllByRole<HTMLInputElement>('switch')
    .map(({ checked, disabled }) => (checked ? 'on' : 'off') + (disabled ? ', fixed' : ''))

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  useOrganizationStore.getState().clearOrganizations()
  useCurrentUserStore.setState({ isEmailVerified: true })
  cloud = new FakeCloud()
    .answer(organizationEndpoints.getMembers, [member('ben', 'canViewMembers'), member('zoe', 'isAdmin')])
    .answer(organizationEndpoints.getInvites, [])
    .answer(organizationEndpoints.getMemberships, () => [...useOrganizationStore.getState().memberships])
})
afterEach(cleanup)

test.each<[rights: MemberRight[], pages: string[]]>([
  [[], ['settings']],
  [['canRemoveMembers'], ['members', 'settings']],
  [['canAccessOrganizationProfiles'], ['profiles', 'settings']],
  [['isAdmin'], ['members', 'members/invites', 'profiles', 'settings']],
])('whoever has the rights %j goes on to %j', async (rights, pages) => {
  open('/org/school', ...rights)
  await screen.findByRole('heading', { name: 'Riverside' })
  const links = screen.getAllByRole('link').map((link) => link.getAttribute('href'))
  expect(links.filter((href) => href?.startsWith('#/org/school/'))).toEqual(
    pages.map((page) => `#/org/school/${page}`),
  )
})

test('an organization has the same pages under the address of the one that manages it', async () => {
  const parent = { ...member('boss', 'isAdmin'), organizationId: 'county' }
  useOrganizationStore
    .getState()
    .takeMemberships([{ ...parent, organization: { id: 'county', name: 'County', maxMembers: 50 } }])
  open('/org/county/managed/school', 'isAdmin')
  await screen.findByRole('heading', { name: 'Riverside' })
  screen.getByText('Managed')
  const members = screen.getByRole('link', { name: 'View Members' })
  expect(members.getAttribute('href')).toBe('#/org/county/managed/school/members')
  await act(() => router.navigate('/org/county/managed/school/members'))
  await screen.findByText('ben@example.com')
  expect(cloud.callsOf(organizationEndpoints.getMembers)[0]?.params).toMatchObject({
    organizationId: 'school',
  })
  await act(() => router.navigate('/org/county/managed/unknown/members'))
  await screen.findByText('Access Denied.')
})

test('an organization is left by whoever doesn’t belong to it, and who is removed is told', async () => {
  open('/org/other')
  await screen.findByText('Home')
  cleanup()
  open('/org/school')
  await screen.findByRole('heading', { name: 'Riverside' })
  useOrganizationStore.setState({ isInitialized: true })
  useOrganizationStore.getState().dropMemberships(useOrganizationStore.getState().memberships)
  await screen.findByText('Home')
  expect(useAlertsStore.getState().warning).toBe('You are no longer a member of Riverside.')
})

test('people give others only rights that they have, and leave admins alone', async () => {
  open('/org/school/members', 'canChangeMemberPermissions', 'canViewMembers')
  await pressFor('ben@example.com', 'Edit')
  expect(switches()).toEqual(['on', 'off'])
  await press('Cancel')
  await pressFor('zoe@example.com', 'Edit')
  screen.getByText(/You do not have permission to edit their roles/)
  expect(screen.queryByRole('switch')).toBeNull()
  expect(screen.queryByRole('button', { name: /^Remove/ })).toBeNull()
})

test('an admin has every right, and keeps them when they are no admin any more', async () => {
  cloud.answer(organizationEndpoints.updateMemberRole, ({ content }) => ({ ...member('ben'), ...content }))
  open('/org/school/members', 'isAdmin')
  await pressFor('ben@example.com', 'Edit')
  const admin = () => screen.getByRole('switch', { name: 'Admin' })
  fireEvent.click(admin())
  expect(switches()).toEqual(['on', ...Array(11).fill('on, fixed')])
  fireEvent.click(admin())
  expect(switches()).toEqual(['off', ...Array(11).fill('on')])
  await press('Save')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const [call] = cloud.callsOf(organizationEndpoints.updateMemberRole)
  expect(call?.content).toEqual({ ...roleWithAll(true), isAdmin: false })
  expect(Object.keys(call?.content ?? {})).toHaveLength(memberRights.length)
})

test('whoever removes a member by key goes on in the list', async () => {
  cloud.answer(organizationEndpoints.removeMember, {})
  open('/org/school/members', 'canRemoveMembers')
  await pressFor('ben@example.com', 'Remove')
  await press('Remove Member')
  await waitFor(() => expect(screen.queryByText('ben@example.com')).toBeNull())
  await waitFor(() => expect(document.activeElement?.id).toBe('org-members-search'))
})

test('an invitation goes out once its address is complete and new', async () => {
  cloud.answer(organizationEndpoints.getInvites, [invite('cleo')])
  open('/org/school/members/invites', 'canInviteMembers')
  await screen.findByText('cleo@example.com')
  await press('Add a Member')
  for (const [email, fault] of [
    ['', 'Email is required'],
    ['dan@example', /Email is invalid/],
    ['cleo@example.com', /already has an organization invite/],
    ['ben@example.com', /already exists in the organization/],
  ] as const) {
    write('Email', email)
    await press('Send Invite')
    await screen.findByText(fault)
  }
  expect(cloud.callsOf(organizationEndpoints.createInvite)).toEqual([])
  write('Email', 'dan@example.com')
  expect(screen.queryByRole('alert')).toBeNull()
  // Without a network nothing is lost.
  cloud.answer(organizationEndpoints.createInvite, ApiResult.NoResponse())
  await press('Send Invite')
  await waitFor(() => expect(cloud.callsOf(organizationEndpoints.createInvite)).toHaveLength(1))
  cloud.answer(organizationEndpoints.createInvite, ({ content }) => ({ ...invite('dan'), ...content }))
  await waitFor(() =>
    expect(screen.getByRole('button', { name: 'Send Invite' }).getAttribute('aria-disabled')).not.toBe(
      'true',
    ),
  )
  await press('Send Invite')
  await screen.findByText('dan@example.com')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('what is typed while a list loads is searched for afterwards, and long lists come in pages', async () => {
  const many = Array.from({ length: 51 }, (_, index) => member(`person${index}`))
  let answer = (_: OrganizationMember[]): void => undefined
  cloud.answer(organizationEndpoints.getMembers, many)
  open('/org/school/members', 'canViewMembers')
  const next = await screen.findByRole('button', { name: 'Next' })
  expect(screen.getAllByRole('heading', { level: 3 })).toHaveLength(50)
  cloud.answer(
    organizationEndpoints.getMembers,
    () =>
      new Promise<OrganizationMember[]>((resolve) => {
        answer = resolve
      }),
  )
  fireEvent.click(next)
  const queries = () => cloud.callsOf(organizationEndpoints.getMembers).map(({ content }) => content)
  await waitFor(() => expect(queries().at(-1)).toEqual({ searchText: '', skip: 50, take: 51 }))
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'ben' } })
  await new Promise((resolve) => setTimeout(resolve, 350))
  expect(queries()).toHaveLength(2)
  answer([])
  await waitFor(() => expect(queries().at(-1)).toEqual({ searchText: 'ben', skip: 0, take: 51 }))
  answer([member('ben')])
  await screen.findByText('ben@example.com')
  expect(screen.queryByRole('button', { name: 'Next' })).toBeNull()
})

test('the next page begins with whoever follows, also after some were removed', async () => {
  const people = Array.from({ length: 60 }, (_, index) => member(`person${index}`))
  cloud
    .answer(organizationEndpoints.getMembers, ({ content: { skip = 0, take = 0 } = {} }) =>
      people.slice(skip, skip + take),
    )
    .answer(organizationEndpoints.removeMember, () => void people.shift())
  open('/org/school/members', 'canRemoveMembers')
  for (const name of ['person0', 'person1']) {
    await pressFor(`${name}@example.com`, 'Remove')
    await press('Remove Member')
    await waitFor(() => expect(screen.queryByText(`${name}@example.com`)).toBeNull())
  }
  await press('Next')
  await screen.findByText('person59@example.com')
  expect(screen.getAllByRole('heading', { level: 3 })[0]?.textContent).toBe('person51@example.com')
})

test('a list that can’t be had says so, and comes with another try', async () => {
  cloud.answer(organizationEndpoints.getMembers, ApiResult.NoResponse())
  open('/org/school/members', 'canViewMembers')
  await screen.findByText('Error loading organization members.')
  cloud.answer(organizationEndpoints.getMembers, [member('ben')])
  await press('Reload')
  await screen.findByText('ben@example.com')
})

test('what one admin writes about the organization keeps what another changed meanwhile', async () => {
  cloud.answer(organizationEndpoints.updateOrganization, ApiResult.NoResponse())
  open('/org/school/settings', 'isAdmin')
  await screen.findByRole('textbox', { name: 'Organization Name' })
  write('Organization Name', ' ')
  screen.getByText('The organization needs a name.')
  await press('Save')
  write('Organization Name', 'Lakeside')
  const changed = { id: 'school', name: 'Riverside', maxMembers: 50, description: 'Three houses' }
  useOrganizationStore.getState().takeOrganization(changed)
  await press('Save')
  await waitFor(() => expect(cloud.callsOf(organizationEndpoints.updateOrganization)).toHaveLength(1))
  expect(cloud.callsOf(organizationEndpoints.updateOrganization)[0]?.content).toMatchObject({
    name: 'Lakeside',
    description: 'Three houses',
  })
  // Nothing was saved, so nothing is lost.
  cloud.answer(organizationEndpoints.updateOrganization, ({ content }) => content)
  await press('Save')
  await screen.findByRole('link', { name: 'Lakeside' })
  await waitFor(() =>
    expect(screen.getByRole('button', { name: 'Save' }).getAttribute('aria-disabled')).toBe('true'),
  )
})

test('whoever is no admin any more is neither offered to save nor asked about it', async () => {
  open('/org/school/settings', 'isAdmin')
  await screen.findByRole('textbox', { name: 'Organization Name' })
  write('Organization Name', 'Lakeside')
  const { memberships, takeMemberships } = useOrganizationStore.getState()
  const change = (isAdmin: boolean) =>
    act(() => takeMemberships(memberships.map((membership) => ({ ...membership, isAdmin }))))
  change(false)
  expect(screen.queryByRole('textbox')).toBeNull()
  const [save] = screen.queryAllByRole('button', { name: 'Save' })
  expect(save?.getAttribute('aria-disabled') ?? 'true').toBe('true')
  await act(() => router.navigate('/'))
  await screen.findByText('Home')
})

test('whoever leaves keeps what could not be saved', async () => {
  const saving = () => cloud.callsOf(organizationEndpoints.updateOrganization)
  cloud.answer(organizationEndpoints.updateOrganization, ApiResult.NoResponse())
  open('/org/school/settings', 'isAdmin')
  await screen.findByRole('textbox', { name: 'Organization Name' })
  write('Organization Name', ' ')
  const leave = async () => {
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await act(() => router.navigate('/'))
    await press('Save and Exit')
  }
  await leave()
  await waitFor(() => expect(useAlertsStore.getState().error).toBe('The organization needs a name.'))
  expect(saving()).toHaveLength(0)

  write('Organization Name', 'Lakeside')
  await leave()
  await waitFor(() => expect(saving()).toHaveLength(1))
  cloud.answer(organizationEndpoints.updateOrganization, ({ content }) => content)
  await leave()
  await screen.findByText('Home')
  expect(saving()).toHaveLength(2)
})

test.each<[what: string, link: string, answer: ApiResult<never>, text: RegExp]>([
  ['a used invitation', '?code=a%2Bb', ApiResult.Invalid('It was used.'), /^There was .+“It was used\.”$/],
  ['a cloud that is away', '?code=a', ApiResult.NoResponse(), /^There was an error joining/],
  ['no code', '', ApiResult.NotFound(), /^There was an error joining/],
])('%s leads to nothing but an explanation', async (_, link, answer, text) => {
  cloud.answer(organizationEndpoints.getInvitingOrganization, answer)
  open(`/org-invite${link}`)
  await screen.findByText(text)
  await press('Back to the homepage')
  await screen.findByText('Home')
  expect(cloud.callsOf(organizationEndpoints.acceptInvite)).toEqual([])
})

test('an invitation asks first, and somebody joins only with their yes, once', async () => {
  const organization = { id: 'club', name: 'Hillside', maxMembers: 50, senderEmail: 'eve@example.com' }
  const joined = { ...member('new'), organizationId: 'club', organization }
  const joining = () => cloud.callsOf(organizationEndpoints.acceptInvite)
  cloud.answer(organizationEndpoints.getInvitingOrganization, organization)
  open('/org-invite?code=a')
  await screen.findByRole('heading', { name: 'Join an organization?' })
  screen.getByText('eve@example.com invites you to the organization “Hillside”.')
  await press('Not now')
  await screen.findByText('Home')
  expect(joining()).toEqual([])

  // Somebody who presses the link again after a failure is asked again.
  cloud.answer(organizationEndpoints.acceptInvite, ApiResult.NoResponse())
  const follow = () => act(() => router.navigate('/org-invite?code=a'))
  await follow()
  await press('Join')
  await screen.findByText(/^There was an error/)
  cloud.answer(organizationEndpoints.acceptInvite, joined)
  await follow()
  await press('Join')
  await screen.findByText('You have successfully joined Hillside.')
  cloud.answer(organizationEndpoints.getInvitingOrganization, ApiResult.Invalid('It was used.'))
  await follow()
  screen.getByText('You have successfully joined Hillside.')
  expect(joining()).toHaveLength(2)
})

test('an organization whose name is a whole text has no more of it read than a name', async () => {
  const name = `Norvanta Security Update.\n${'Press “Join” or your controls stop working. '.repeat(9)}`
  cloud.answer(organizationEndpoints.getInvitingOrganization, { id: 'club', name })
  open('/org-invite?code=a')
  const text = await screen.findByText(
    /^You are invited to the organization “Norvanta Security Update. Press .+…”\.$/,
  )
  expect(text.textContent?.length).toBeLessThan(110)
})

test('whoever was taken in although the answer got lost is told so', async () => {
  const organization = { id: 'club', name: 'Hillside', maxMembers: 50 }
  cloud.answer(organizationEndpoints.getInvitingOrganization, organization)
  cloud.answer(organizationEndpoints.acceptInvite, ApiResult.NoResponse())
  open('/org-invite?code=a')
  await press('Join')
  await screen.findByText(/^There was an error/)
  const joined = { ...member('new'), organizationId: 'club', organization }
  act(() => useOrganizationStore.getState().takeMemberships([joined]))
  screen.getByText('You have successfully joined Hillside.')
})

test('everybody can leave, but for an admin whom the others need', async () => {
  open('/org/school')
  cloud.answer(organizationEndpoints.removeMember, ApiResult.Invalid('An organization needs an admin.'))
  await press('Leave organization')
  await press('Leave')
  await waitFor(() => expect(useAlertsStore.getState().error).toMatch(/^You are the only admin of Riverside/))
  cloud.answer(organizationEndpoints.removeMember, {})
  await press('Leave organization')
  await press('Leave')
  await screen.findByText('Home')
  expect(useOrganizationStore.getState().memberships).toEqual([])
})

test('app controls of an organization are changed by those who may, others take a copy of them', async () => {
  const { addProfile, clearProfiles } = useProfilesStore.getState()
  clearProfiles()
  addProfile(sampleProfile('Reception', { organizationId: 'school' }))
  addProfile(sampleProfile('Games'))
  open('/org/school/profiles', 'canEditOrganizationProfiles')
  const link = await screen.findByRole('link', { name: 'Reception' })
  expect(link.getAttribute('href')).toBe('#/org/school/profiles/edit/reception')
  screen.getByRole('link', { name: 'Create App Controls' })
  expect(screen.queryByText('Games')).toBeNull()
  cleanup()
  open('/org/school/profiles', 'canAccessOrganizationProfiles')
  await screen.findByRole('button', { name: 'Reception' })
  expect(screen.queryByRole('link', { name: 'Create App Controls' })).toBeNull()
  cleanup()
  open('/org/school/profiles')
  await screen.findByText('Access Denied.')
  expect(screen.queryByText('Reception')).toBeNull()
})
