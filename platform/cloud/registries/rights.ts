import type { ExtensionPolicy, ExtensionRight, OrganizationMembership } from '#shared/cloud'

/** Skills or connectors, with what organizations say of them. */
export interface Kind {
  readonly name: 'skills' | 'connectors'
  readonly root: string
  readonly usesExternal: ExtensionRight
  readonly shares: ExtensionRight
  readonly manages: ExtensionRight
  readonly allowsPublic: ExtensionPolicy
}

export const skillKind: Kind = {
  name: 'skills',
  root: '/api/skill',
  usesExternal: 'canUseExternalSkills',
  shares: 'canShareSkillsWithOrganization',
  manages: 'canManageOrganizationSkills',
  allowsPublic: 'allowPublicSkills',
}

export const connectorKind: Kind = {
  name: 'connectors',
  root: '/api/mcpServer',
  usesExternal: 'canUseExternalMcpServers',
  shares: 'canShareMcpServersWithOrganization',
  manages: 'canManageOrganizationMcpServers',
  allowsPublic: 'allowPublicMcpServers',
}

/** One organization that forbids it is enough, unless the person may do more there than others. */
export const mayUsePublic = (kind: Kind, memberships: readonly OrganizationMembership[]): boolean =>
  memberships.every(
    (membership) =>
      membership.isAdmin ||
      membership[kind.usesExternal] ||
      membership.organization[kind.allowsPublic] !== false,
  )

export const mayShare = (kind: Kind, membership: OrganizationMembership | undefined): boolean =>
  Boolean(membership && (membership.isAdmin || membership[kind.shares] || membership[kind.manages]))
