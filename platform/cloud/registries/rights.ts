import { extensionFields, type OrganizationMembership } from '#shared/cloud'

/** Skills or connectors, with their place in the API and what organizations say of them. */
export const kinds = {
  skills: { name: 'skills', root: '/api/skill', fields: extensionFields.skill },
  connectors: { name: 'connectors', root: '/api/mcpServer', fields: extensionFields.mcp },
} as const

export type Kind = (typeof kinds)[keyof typeof kinds]

/** One organization that forbids it is enough, unless the person may do more there than others. */
export const mayUsePublic = ({ fields }: Kind, memberships: readonly OrganizationMembership[]): boolean =>
  memberships.every(
    (membership) =>
      membership.isAdmin ||
      membership[fields.useExternal] ||
      membership.organization[fields.publicPolicy] !== false,
  )

export const mayShare = ({ fields }: Kind, membership: OrganizationMembership | undefined): boolean =>
  membership !== undefined && (membership.isAdmin || fields.sharing.some((right) => membership[right]))
