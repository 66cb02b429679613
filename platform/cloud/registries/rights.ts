import { allowsExtensions, extensionFields, type OrganizationMembership } from '#shared/cloud'

/** Skills or connectors, with their place in the API and how organizations call them. */
export const kinds = {
  skills: { name: 'skills', root: '/api/skill', extension: 'skill' },
  connectors: { name: 'connectors', root: '/api/mcpServer', extension: 'mcp' },
} as const

export type Kind = (typeof kinds)[keyof typeof kinds]

export const mayUsePublic = ({ extension }: Kind, memberships: readonly OrganizationMembership[]): boolean =>
  allowsExtensions(memberships, extension, 'publicPolicy')

export const mayShare = ({ extension }: Kind, membership: OrganizationMembership | undefined): boolean =>
  membership !== undefined &&
  (membership.isAdmin || extensionFields[extension].sharing.some((right) => membership[right]))
