import { useParams } from 'react-router'

type OrgPagePath = 'members' | 'members/invites' | 'profiles' | 'profiles/new' | 'settings' | 'documentation'

/** Gives the addresses of the current organization's pages. */
export const useOrgPath = (): ((page: OrgPagePath) => string) => {
  const { organizationId = '', managedOrgId } = useParams()
  const ownAddress = `/org/${encodeURIComponent(managedOrgId ?? organizationId)}`
  const address = managedOrgId
    ? `/org/${encodeURIComponent(organizationId)}/managed/${encodeURIComponent(managedOrgId)}`
    : ownAddress
  // App controls have one address each, whoever manages the organization.
  return (page) => `${page.startsWith('profiles') ? ownAddress : address}/${page}`
}
