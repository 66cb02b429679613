import type { McpServer } from './connectors.ts'
import type { SkillSummary } from './skills.ts'

/** Who an extension comes from. */
export type Provenance = 'norvanta' | 'organization' | 'thirdParty' | 'mine'

/** What an installed skill or connector tells of where it comes from. */
export type ExtensionOrigin = Partial<
  Pick<SkillSummary | McpServer, 'isOfficial' | 'organizationId' | 'source'>
>

export const classifyExtensionProvenance = ({
  isOfficial,
  source,
  organizationId,
}: ExtensionOrigin): Provenance => {
  if (isOfficial) return 'norvanta'
  if (source === 'user') return 'mine'
  if (source === 'organization' || organizationId) return 'organization'
  return source ? 'thirdParty' : 'mine'
}
