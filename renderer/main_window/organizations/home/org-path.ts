/** The address of one of an organization's pages. */
export const orgPath = (
  organizationId: string,
  page: 'members' | 'members/invites' | 'profiles' | 'profiles/new' | 'settings' | 'documentation',
): string => `/org/${encodeURIComponent(organizationId)}/${page}`
