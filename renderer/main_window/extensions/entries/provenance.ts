import type { TFunction } from 'i18next'
import type { ExtensionRegistration } from '#shared/cloud'
import type { Provenance } from '#shared/extensions'

/** The same of what the registry offers, which is never "mine", even to whoever published it. */
export const classifyRegistrationProvenance = ({
  isOfficial,
  organizationId,
}: Pick<ExtensionRegistration, 'isOfficial' | 'organizationId'>): Provenance => {
  if (isOfficial) return 'norvanta'
  return organizationId ? 'organization' : 'thirdParty'
}

export const provenanceLabel = (provenance: Provenance, t: TFunction): string =>
  t(`common:extensions.provenance.${provenance}`)
