import { allowsExtensions, type ExtensionKind, type OrganizationMembership } from '#shared/cloud'
import { classifyExtensionProvenance, type ExtensionOrigin, type Provenance } from './provenance.ts'

/** Whether the person's organizations let them use skills, or connectors, that come from there. */
export const allowsProvenance = (
  memberships: readonly OrganizationMembership[],
  kind: ExtensionKind,
  provenance: Provenance,
  organizationId?: string | null,
): boolean =>
  provenance === 'organization'
    ? memberships.some((membership) => membership.organizationId === organizationId)
    : allowsExtensions(memberships, kind, provenance === 'mine' ? 'personalPolicy' : 'publicPolicy')

/** The same for something installed. While no membership is known, nothing is forbidden. */
export const isAllowedInRuns = (
  memberships: readonly OrganizationMembership[],
  kind: ExtensionKind,
  item: ExtensionOrigin,
): boolean =>
  memberships.length === 0 ||
  allowsProvenance(memberships, kind, classifyExtensionProvenance(item), item.organizationId)
