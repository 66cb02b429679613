import type { TFunction } from 'i18next'
import type { Provenance } from '#shared/extensions'

export const provenanceLabel = (provenance: Provenance, t: TFunction): string =>
  t(`common:extensions.provenance.${provenance}`)
