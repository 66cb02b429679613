export { followOrganizations, organizationsData, organizationsSignOut } from './follow-organizations.ts'
export { useOrganizationStore } from './organization-store.ts'
export { useCurrentOrganization } from './use-current-organization.ts'
