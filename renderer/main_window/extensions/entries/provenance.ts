import type { TFunction } from 'i18next'
import type { McpServer, SkillSummary } from '#shared/extensions'

/** Who an extension comes from. */
type Provenance = 'norvanta' | 'organization' | 'thirdParty' | 'mine'

type Origin = Partial<Pick<SkillSummary | McpServer, 'isOfficial' | 'organizationId' | 'source'>>

export const classifyExtensionProvenance = ({ isOfficial, source, organizationId }: Origin): Provenance => {
  if (isOfficial) return 'norvanta'
  if (source === 'user') return 'mine'
  if (source === 'organization' || organizationId) return 'organization'
  return source ? 'thirdParty' : 'mine'
}

export const provenanceLabel = (provenance: Provenance, t: TFunction): string =>
  t(`common:extensions.provenance.${provenance}`)
