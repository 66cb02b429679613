/** The address of one of an organization's pages. */
export const orgPath = (
  organizationId: string,
  page: 'members' | 'members/invites' | 'settings' | 'documentation',
): string => `/org/${encodeURIComponent(organizationId)}/${page}`
