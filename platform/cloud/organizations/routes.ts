import { z } from 'zod'
import { organizationEndpoints } from '#shared/cloud'
import type { Presence } from '../presence/index.ts'
import type { User, UserApi } from '../session/index.ts'
import type { Organizations } from './organizations.ts'
import { inviteRequestSchema, organizationSchema, roleSchema } from './records.ts'

const nothing = z.object({})
const listQuery = z.object({
  searchText: z.string().optional(),
  skip: z.coerce.number().int().min(0).optional(),
  take: z.coerce.number().int().min(1).max(100).optional(),
})

export const addOrganizationRoutes = (
  api: UserApi,
  { organizations, presence }: { readonly organizations: Organizations; readonly presence: Presence },
): void => {
  /** Their other devices, or all of them when somebody else has changed it, learn what they may do now. */
  const tellMember = (user: User, accountId: string, organizationId: string) => {
    const changed = organizations
      .membershipsOf(accountId)
      .filter((membership) => membership.organizationId === organizationId)
    presence.tell({ ...user, accountId }, 'OrganizationMembershipsUpdated', changed)
  }

  api.answer(organizationEndpoints.getMemberships, nothing, (_, { accountId }) =>
    organizations.membershipsOf(accountId),
  )
  api.answer(
    organizationEndpoints.updateOrganization,
    organizationSchema,
    async (changed, user, { organizationId = '' }) => {
      const organization = await organizations.update(user.accountId, organizationId, changed)
      for (const accountId of organizations.accountsIn(organizationId))
        presence.tell({ ...user, accountId }, 'OrganizationUpdated', organization)
      return organization
    },
  )

  api.answer(organizationEndpoints.getMembers, listQuery, (query, { accountId }, { organizationId = '' }) =>
    organizations.members(accountId, organizationId, query),
  )
  api.answer(
    organizationEndpoints.updateMemberRole,
    roleSchema,
    async (role, user, { organizationId = '', memberId = '' }) => {
      const { accountId, member } = await organizations.changeRole(
        user.accountId,
        organizationId,
        memberId,
        role,
      )
      tellMember(user, accountId, organizationId)
      return member
    },
  )
  api.answer(
    organizationEndpoints.removeMember,
    nothing,
    async (_, user, { organizationId = '', memberId = '' }) => {
      const { accountId, membership } = await organizations.removeMember(
        user.accountId,
        organizationId,
        memberId,
      )
      if (membership) presence.tell({ ...user, accountId }, 'OrganizationMembershipsDeleted', [membership])
      return {}
    },
  )

  api.answer(organizationEndpoints.getInvites, listQuery, (query, { accountId }, { organizationId = '' }) =>
    organizations.invites(accountId, organizationId, query),
  )
  api.answer(
    organizationEndpoints.createInvite,
    inviteRequestSchema,
    (request, { accountId }, { organizationId = '' }) =>
      organizations.invite(accountId, organizationId, request),
  )
  api.answer(
    organizationEndpoints.deleteInvite,
    nothing,
    async (_, { accountId }, { organizationId = '', inviteId = '' }) => {
      await organizations.withdraw(accountId, organizationId, inviteId)
      return {}
    },
  )
  api.answer(
    organizationEndpoints.getInvitingOrganization,
    z.object({ code: z.string() }),
    ({ code }, { accountId }) => organizations.inviting(accountId, code),
  )
  api.answer(organizationEndpoints.acceptInvite, z.object({ code: z.string() }), async ({ code }, user) => {
    const membership = await organizations.accept(user.accountId, code)
    tellMember(user, user.accountId, membership.organizationId)
    return membership
  })
}
