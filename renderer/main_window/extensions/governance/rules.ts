import {
  allowsExtensions,
  type ExtensionKind,
  extensionFields,
  type OrganizationMembership,
} from '#shared/cloud'
import {
  allowsProvenance,
  classifyExtensionProvenance,
  type ExtensionOrigin,
  type McpServer,
  type Provenance,
  type SkillSummary,
} from '#shared/extensions'

/** What the organizations of a person allow them with skills, or with connectors. */
export interface ExtensionGovernance {
  /** The organizations with which they may share. */
  readonly eligibleOrgs: readonly { readonly organizationId: string; readonly name: string }[]
  readonly allowsPublicMarketplace: boolean
  /** They may create and use extensions of their own. */
  readonly allowsPersonal: boolean
  readonly canShare: boolean
  canAccess(provenance: Provenance, organizationId?: string | null): boolean
  canAccessInstalled(item: ExtensionOrigin): boolean
}

const rulesOf = (
  memberships: readonly OrganizationMembership[],
  kind: ExtensionKind,
): ExtensionGovernance => {
  const { sharing } = extensionFields[kind]
  const allowsPublicMarketplace = allowsExtensions(memberships, kind, 'publicPolicy')
  const allowsPersonal = allowsExtensions(memberships, kind, 'personalPolicy')
  const eligibleOrgs = memberships
    .filter(
      (membership) =>
        membership.organization && (membership.isAdmin || sharing.some((right) => membership[right])),
    )
    .map(({ organizationId, organization }) => ({
      organizationId,
      name: organization.name || organizationId,
    }))
  const canAccess: ExtensionGovernance['canAccess'] = (provenance, organizationId) =>
    allowsProvenance(memberships, kind, provenance, organizationId)
  return {
    eligibleOrgs,
    allowsPublicMarketplace,
    allowsPersonal,
    canShare: allowsPublicMarketplace || eligibleOrgs.length > 0,
    canAccess,
    canAccessInstalled: (item) => canAccess(classifyExtensionProvenance(item), item.organizationId),
  }
}

const known = new WeakMap<
  readonly OrganizationMembership[],
  Partial<Record<ExtensionKind, ExtensionGovernance>>
>()

/** Everybody who asks with the same list gets the same record. */
export const resolveExtensionGovernance = (
  memberships: readonly OrganizationMembership[],
  kind: ExtensionKind,
): ExtensionGovernance => {
  const rules = known.get(memberships) ?? {}
  known.set(memberships, rules)
  rules[kind] ??= rulesOf(memberships, kind)
  return rules[kind]
}

/** The skills and connectors that are switched on, though the rules don't allow them. */
export const revokedExtensions = (
  memberships: readonly OrganizationMembership[],
  skills: readonly Pick<SkillSummary, 'id' | 'enabled' | keyof ExtensionOrigin>[],
  servers: readonly Pick<McpServer, 'id' | 'enabled' | keyof ExtensionOrigin>[],
): { skillIds: readonly string[]; serverIds: readonly string[] } => {
  const revoked = (
    items: readonly (ExtensionOrigin & { readonly id: string; readonly enabled: boolean })[],
    kind: ExtensionKind,
  ) => {
    const { canAccessInstalled } = resolveExtensionGovernance(memberships, kind)
    return items.filter((item) => item.enabled && !canAccessInstalled(item)).map(({ id }) => id)
  }
  return { skillIds: revoked(skills, 'skill'), serverIds: revoked(servers, 'mcp') }
}
