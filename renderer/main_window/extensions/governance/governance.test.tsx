// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { connectorsSignOut, skillsSignOut } from '#renderer/extensions/stores'
import { useOrganizationStore } from '#renderer/session'
import { FakeBridge, toldList } from '#renderer/testing'
import { type ExtensionPolicy, type OrganizationMembership, roleWithAll } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import {
  GovernanceBlockedDialog,
  resolveExtensionGovernance,
  useExtensionGovernanceEnforcement,
  useSkillGovernanceGate,
} from './index.ts'

const member = (
  organizationId: string,
  policies: Partial<Record<ExtensionPolicy, boolean>> = {},
  rights: Partial<OrganizationMembership> = {},
): OrganizationMembership => ({
  ...roleWithAll(false),
  id: `in ${organizationId}`,
  organizationId,
  user: { email: 'robin@example.com' },
  organization: { id: organizationId, name: `The ${organizationId}`, maxMembers: 50, ...policies },
  ...rights,
})

const noPublic = { allowPublicSkills: false }
const noPersonal = { allowMemberManagedSkills: false }

test.each<[string, OrganizationMembership[], string[]]>([
  ['nobody’s member', [], ['norvanta', 'thirdParty', 'mine']],
  ['a member without public skills', [member('a', noPublic)], ['mine', 'organization']],
  [
    'one who may use them all the same',
    [member('a', noPublic, { canUseExternalSkills: true })],
    ['norvanta', 'thirdParty', 'mine', 'organization'],
  ],
  [
    'an admin',
    [member('a', { ...noPublic, ...noPersonal }, { isAdmin: true })],
    ['norvanta', 'thirdParty', 'mine', 'organization'],
  ],
  [
    'a member of two, of which one forbids',
    [member('b', noPersonal), member('a')],
    ['norvanta', 'thirdParty', 'organization'],
  ],
  ['one who has left the organization', [member('b')], ['norvanta', 'thirdParty', 'mine']],
])('%s may use %s %s', (_, memberships, allowed) => {
  const skills = resolveExtensionGovernance(memberships, 'skill')
  const all = ['norvanta', 'thirdParty', 'mine', 'organization'] as const
  expect(all.filter((provenance) => skills.canAccess(provenance, 'a'))).toEqual(allowed)
  const servers = resolveExtensionGovernance(memberships, 'mcp')
  expect([servers.allowsPersonal, servers.allowsPublicMarketplace]).toEqual([true, true])
})

test('people share with the organizations that let them, and with everybody where that is allowed', () => {
  const sharer = member('a', noPublic, { canShareSkillsWithOrganization: true })
  const rules = resolveExtensionGovernance([sharer, member('b')], 'skill')
  expect([rules.canShare, rules.eligibleOrgs]).toEqual([true, [{ organizationId: 'a', name: 'The a' }]])
  expect(resolveExtensionGovernance([member('a', noPublic)], 'skill').canShare).toBe(false)
})

const skill = (id: string, source: SkillSummary['source']) =>
  ({ id, name: id, source, enabled: true, activation: 'auto' }) as SkillSummary

let library: SkillSummary[]
let bridge: FakeBridge
const disable = vi.fn()
const update = vi.fn()

beforeEach(() => {
  library = [
    skill('own', 'user'),
    skill('bought', 'marketplace'),
    { ...skill('ours', 'organization'), organizationId: 'a' },
  ]
  disable.mockReset()
  update.mockReset()
  bridge = new FakeBridge({
    'skills-list': () => toldList(library),
    'connectors-list': (): McpServer[] => [],
    'skills-disable': disable,
    'skills-update': update,
  })
  Object.assign(window, { norvanta: bridge })
  useOrganizationStore.getState().clearOrganizations()
  skillsSignOut.forget()
  connectorsSignOut.forget()
})
afterEach(cleanup)

const Enforced = () => {
  useExtensionGovernanceEnforcement()
  return null
}
const takeNews = (...memberships: OrganizationMembership[]) =>
  act(async () => useOrganizationStore.getState().takeMemberships(memberships))
const join = (...memberships: OrganizationMembership[]) =>
  act(async () => useOrganizationStore.setState({ memberships, isInitialized: true }))
const switchOn = async (id: string, enabled: boolean) => {
  library = library.map((one) => (one.id === id ? { ...one, enabled } : one))
  await act(async () => bridge.emit('skills-changed'))
}

test('what is forbidden is switched off once the memberships are known, and again after it was allowed', async () => {
  await act(async () => void show(<Enforced />))
  await takeNews(member('b'))
  expect(disable).not.toHaveBeenCalled()
  await join(member('a', noPublic))
  expect(disable.mock.calls).toEqual([[['bought']]])
  // News that come before the library has done it.
  await switchOn('own', true)
  expect(disable).toHaveBeenCalledTimes(1)
  await switchOn('bought', false)
  await join(member('a'))
  await switchOn('bought', true)
  expect(disable).toHaveBeenCalledTimes(1)
  await join(member('a', noPublic))
  expect(disable).toHaveBeenCalledTimes(2)
})

test('a request that failed is made again with the next news', async () => {
  disable.mockRejectedValueOnce(new Error('The disk is full'))
  await act(async () => void show(<Enforced />))
  await join(member('a', noPublic))
  await switchOn('own', false)
  expect(disable.mock.calls).toEqual([[['bought']], [['bought']]])
})

const Switches = () => {
  const gate = useSkillGovernanceGate()
  return (
    <>
      {(['off', 'auto'] as const).map((mode) => (
        <button
          key={mode}
          type="button"
          onClick={() => void gate.setMode(skill('bought', 'marketplace'), mode)}
        >
          {mode}
        </button>
      ))}
      <GovernanceBlockedDialog gate={gate} extensionType="skill" />
    </>
  )
}

test('a forbidden skill can be switched off, and who switches it on reads why not', async () => {
  await join(member('a', noPublic))
  show(<Switches />)
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'off' })))
  expect(update).toHaveBeenCalledWith({ id: 'bought', enabled: false })
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'auto' })))
  screen.getByText(
    'This Skill is no longer available to you. Please contact your organization admin to enable this.',
  )
  expect(update).toHaveBeenCalledTimes(1)
  fireEvent.click(screen.getAllByRole('button', { name: 'Close' })[0] as HTMLElement)
  expect(screen.queryByText(/no longer available/)).toBeNull()
})
