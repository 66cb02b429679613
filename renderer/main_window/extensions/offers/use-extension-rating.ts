import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { classifyRegistrationProvenance } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import type { Rate } from '#renderer/extensions/ratings'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import { publish } from '#shared/events'
import { offerKinds } from './kinds.ts'

interface ExtensionRating {
  /** The person's own stars. */
  readonly myRating: number | undefined
  /** Sends the person's stars, and tells what became of them; missing when they may not rate the entry. */
  readonly rate: Rate | undefined
}

/** What the person thinks of an entry of the registry; there may be none for something that is installed. */
export const useExtensionRating = (
  kind: ExtensionKind,
  entry: ExtensionRegistration | undefined,
): ExtensionRating => {
  const { t } = useTranslation()
  const { canAccess } = useExtensionGovernance(kind)
  const [given, setGiven] = useState<number>()
  const canRate =
    entry !== undefined &&
    (entry.isPublic || entry.isOfficial) &&
    canAccess(classifyRegistrationProvenance(entry), entry.organizationId)
  const rate = async (rating: number) => {
    const { resultType } = await offerKinds[kind].rate(entry?.id ?? '', rating)
    const isSaved = resultType === 'Ok'
    if (isSaved) {
      setGiven(rating)
      publish('alertSuccess', { message: t('common:extensions.stats.rated') })
    } else publish('alertError', { message: t('common:extensions.stats.rateError') })
    return isSaved
  }
  return { myRating: given ?? entry?.myRating ?? undefined, rate: canRate ? rate : undefined }
}
