import {
  type MemberRole,
  type Organization,
  type OrganizationInviteRequest,
  type OrganizationListQuery,
  organizationEndpoints,
} from './organizations.ts'
import type { RestClient } from './rest/index.ts'

/** The calls of the cloud that concern organizations, their members and those who are invited. */
export class OrganizationClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  /** Those of the signed-in person. */
  getMemberships = () => this.#rest.call(organizationEndpoints.getMemberships, {})

  updateOrganization = (organizationId: string, organization: Organization) =>
    this.#rest.call(organizationEndpoints.updateOrganization, organization, { organizationId })

  getMembers = (organizationId: string, query: Partial<OrganizationListQuery> = {}) =>
    this.#rest.call(organizationEndpoints.getMembers, query, { organizationId })

  updateMemberRole = (organizationId: string, memberId: string, role: MemberRole) =>
    this.#rest.call(organizationEndpoints.updateMemberRole, role, { organizationId, memberId })

  /** Anybody may remove themselves, unless others would be left without an admin. */
  removeMember = (organizationId: string, memberId: string) =>
    this.#rest.call(organizationEndpoints.removeMember, {}, { organizationId, memberId })

  getInvites = (organizationId: string, query: Partial<OrganizationListQuery> = {}) =>
    this.#rest.call(organizationEndpoints.getInvites, query, { organizationId })

  /** Has the cloud write to the address; the link in its mail works for that address alone. */
  createInvite = (organizationId: string, invite: OrganizationInviteRequest) =>
    this.#rest.call(organizationEndpoints.createInvite, invite, { organizationId })

  deleteInvite = (organizationId: string, inviteId: string) =>
    this.#rest.call(organizationEndpoints.deleteInvite, {}, { organizationId, inviteId })

  /** Who invites the signed-in person with this code. */
  getInvitingOrganization = (code: string) =>
    this.#rest.call(organizationEndpoints.getInvitingOrganization, { code })

  acceptInvite = (code: string) => this.#rest.call(organizationEndpoints.acceptInvite, { code })
}
