import { useParams } from 'react-router'
import {
  hasRight,
  type MemberRight,
  maySeeMembers,
  type Organization,
  type OrganizationMembership,
} from '#shared/cloud'
import { useOrganizationStore } from './organization-store.ts'

interface CurrentOrganization {
  currentOrg: Organization | undefined
  /** The signed-in person's own part in it. */
  membership: OrganizationMembership | undefined
  canViewMembers: boolean
  canInviteMembers: boolean
  canAccessOrganizationProfiles: boolean
  canEditOrganizationProfiles: boolean
  /** Members come and go with the organization's identity provider. */
  isScimManaged: boolean
}

/** The organization whose pages are shown, and what the signed-in person may do there. */
export const useCurrentOrganization = (): CurrentOrganization => {
  const { organizationId, managedOrgId = organizationId } = useParams()
  const membership = useOrganizationStore(({ memberships }) =>
    memberships.find((one) => one.organizationId === managedOrgId),
  )
  const may = (right: MemberRight) => membership !== undefined && hasRight(membership, right)
  const canEditOrganizationProfiles = may('canEditOrganizationProfiles')
  return {
    currentOrg: membership?.organization,
    membership,
    canViewMembers: membership !== undefined && maySeeMembers(membership),
    canInviteMembers: may('canInviteMembers'),
    canAccessOrganizationProfiles: canEditOrganizationProfiles || may('canAccessOrganizationProfiles'),
    canEditOrganizationProfiles,
    isScimManaged: membership?.organization.isScimEnabled === true,
  }
}
