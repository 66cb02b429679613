import { pick } from 'es-toolkit'
import type { Nothing } from './account.ts'
import { type Endpoint, endpoint, listWith, recordWith } from './rest/index.ts'

export const MAX_ORGANIZATION_NAME_LENGTH = 200

/** Everything that a member can be allowed, in the order in which people see it. */
export const memberRights = [
  'isAdmin',
  'canViewMembers',
  'canInviteMembers',
  'canChangeMemberPermissions',
  'canRemoveMembers',
  'canCreateAuthClients',
  'canViewAuthClients',
  'canManageBilling',
  'canManageChildOrganizations',
  'canViewAnalytics',
  'canAccessOrganizationProfiles',
  'canEditOrganizationProfiles',
  'canManageGlobalAutomationRules',
] as const

export type MemberRight = (typeof memberRights)[number]
export type MemberRole = Record<MemberRight, boolean>

/** Every right, or none. */
export const roleWithAll = (isGranted: boolean): MemberRole =>
  Object.fromEntries(memberRights.map((right) => [right, isGranted])) as MemberRole

/** A member's rights with skills and connectors. Records from before there were such rights lack them. */
export const extensionRights = [
  'canUseExternalSkills',
  'canUseExternalMcpServers',
  'canShareSkillsWithOrganization',
  'canShareMcpServersWithOrganization',
  'canManageOrganizationSkills',
  'canManageOrganizationMcpServers',
] as const

export type ExtensionRight = (typeof extensionRights)[number]

/** An organization's policies for its members. Only a policy that is there and false restricts. */
export const extensionPolicies = [
  'allowPublicSkills',
  'allowPublicMcpServers',
  'allowMemberManagedSkills',
  'allowMemberManagedMcpServers',
] as const

export type ExtensionPolicy = (typeof extensionPolicies)[number]

interface ExtensionFields {
  /** Whoever has it isn't restricted by the two policies. */
  readonly useExternal: ExtensionRight
  readonly sharing: readonly ExtensionRight[]
  readonly publicPolicy: ExtensionPolicy
  readonly personalPolicy: ExtensionPolicy
}

/** Which rights and policies are about skills, and which about connectors. */
export const extensionFields = {
  skill: {
    useExternal: 'canUseExternalSkills',
    sharing: ['canShareSkillsWithOrganization', 'canManageOrganizationSkills'],
    publicPolicy: 'allowPublicSkills',
    personalPolicy: 'allowMemberManagedSkills',
  },
  mcp: {
    useExternal: 'canUseExternalMcpServers',
    sharing: ['canShareMcpServersWithOrganization', 'canManageOrganizationMcpServers'],
    publicPolicy: 'allowPublicMcpServers',
    personalPolicy: 'allowMemberManagedMcpServers',
  },
} as const satisfies Record<string, ExtensionFields>

/** Something that an organization tells the assistants of its members. */
export interface AutomationRule {
  id: string
  /** The assistant keeps away from what a rule of the type "Block" names. */
  ruleType: string
  /** Empty for every program and page. */
  appOrDomainName?: string | null
  /** As the organization worded it. */
  rulePrompt?: string | null
}

export interface Organization extends Partial<Record<ExtensionPolicy, boolean | null>> {
  id: string
  name: string
  description?: string | null
  maxMembers: number
  /** The organization that made this one and manages it. */
  originatedByOrganizationId?: string | null
  /** It manages others. */
  isReseller?: boolean | null
  /** Help for all members, in Markdown: their own text, and that of whoever manages the organization. */
  customResourcesMarkdown?: string | null
  managedResourcesMarkdown?: string | null
  /** Members get no e-mail from Norvanta. */
  disableNorvantaEmails?: boolean | null
  /** Members come and go with the organization's own identity provider. */
  isScimEnabled?: boolean | null
  automationRules?: AutomationRule[] | null
}

export interface OrganizationMember extends MemberRole, Partial<Record<ExtensionRight, boolean>> {
  /** Of the membership, not of the person. */
  id: string
  organizationId: string
  user: { email: string; firstName?: string | null; lastName?: string | null }
}

/** The signed-in person's own part in an organization. */
export interface OrganizationMembership extends OrganizationMember {
  organization: Organization
}

/** Skills or connectors. */
export type ExtensionKind = keyof typeof extensionFields

/**
 * Whether the person's organizations let them use skills or connectors from everybody, or of their own. One that
 * forbids it is enough.
 */
export const allowsExtensions = (
  memberships: readonly OrganizationMembership[],
  kind: ExtensionKind,
  policy: 'publicPolicy' | 'personalPolicy',
): boolean => {
  const { useExternal, [policy]: name } = extensionFields[kind]
  return memberships.every(
    (membership) =>
      membership.isAdmin || membership[useExternal] || membership.organization?.[name] !== false,
  )
}

export interface OrganizationInvite extends MemberRole {
  id: string
  organizationId: string
  email: string
  expirationDate: string
}

export type OrganizationInviteRequest = MemberRole & { email: string }

/** An organization, as somebody sees it who is invited and hasn't joined. */
export interface InvitingOrganization extends Pick<Organization, 'id' | 'name'> {
  /** The address of whoever has invited them, where the cloud tells it. */
  senderEmail?: string
}

/** Which part of a list is wanted. */
export interface OrganizationListQuery {
  searchText: string
  skip: number
  take: number
}

/** The role in a record that holds more than that. */
export const extractRoleProperties = (record: MemberRole): MemberRole => ({
  ...pick(record, [...memberRights]),
  // Records from before there were such rules lack it.
  canManageGlobalAutomationRules: record.canManageGlobalAutomationRules ?? false,
})

/** An admin may do everything, whatever else the role says. */
export const hasRight = (role: MemberRole, right: MemberRight): boolean =>
  role.isAdmin === true || role[right] === true

/** Whoever changes or removes members has to see them. */
export const maySeeMembers = (role: MemberRole): boolean =>
  (['canViewMembers', 'canChangeMemberPermissions', 'canRemoveMembers'] as const).some((right) =>
    hasRight(role, right),
  )

/** The page of an invitation's link, on the portal and in the application; the code is in its query. */
export const INVITATION_PATH = '/org-invite'

const ORGANIZATION = '/api/organizations/:organizationId'

const listOf = <Entry extends object>(path: string): Endpoint<Partial<OrganizationListQuery>, Entry[]> => ({
  ...listWith(endpoint('GET', path), 'id' as keyof Entry & string),
  query: 'form',
})

export const organizationEndpoints = {
  getMemberships: listWith(
    endpoint<Nothing, OrganizationMembership[]>('GET', '/api/organizations'),
    'id',
    'organizationId',
    'organization',
  ),
  updateOrganization: recordWith(endpoint<Organization, Organization>('PUT', ORGANIZATION), 'id', 'name'),
  getMembers: listOf<OrganizationMember>(`${ORGANIZATION}/members`),
  updateMemberRole: recordWith(
    endpoint<MemberRole, OrganizationMember>('PUT', `${ORGANIZATION}/members/:memberId`),
    'id',
    'user',
  ),
  removeMember: endpoint<Nothing, Nothing>('DELETE', `${ORGANIZATION}/members/:memberId`),
  getInvites: listOf<OrganizationInvite>(`${ORGANIZATION}/invites`),
  createInvite: recordWith(
    endpoint<OrganizationInviteRequest, OrganizationInvite>('POST', `${ORGANIZATION}/invites`),
    'id',
    'email',
  ),
  deleteInvite: endpoint<Nothing, Nothing>('DELETE', `${ORGANIZATION}/invites/:inviteId`),
  /** Looking at an invitation leaves it open. */
  getInvitingOrganization: recordWith(
    endpoint<{ code: string }, InvitingOrganization>('GET', '/api/organization-invites'),
    'id',
    'name',
  ),
  acceptInvite: recordWith(
    endpoint<{ code: string }, OrganizationMembership>('POST', '/api/organization-invites/accept'),
    'id',
    'organizationId',
    'organization',
  ),
}
