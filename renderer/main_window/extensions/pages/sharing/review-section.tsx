import { useTranslation } from 'react-i18next'
import { DetailSection, reviewStatusChip } from '#renderer/extensions/entries'
import type { Publication } from '#renderer/extensions/registry'

/** What became of the person's own entry in the marketplace, with the reviewer's words. */
export const ReviewSection = ({ publication: { own } }: { publication: Publication }) => {
  const { t } = useTranslation()
  const chip = own && reviewStatusChip(t, own.publicationStatus)
  if (!chip) return null
  return (
    <DetailSection title={t('common:extensions.reviewStatus.section')}>
      {chip.title}
      {own.lastReviewNotes && (
        <p>
          {t('common:extensions.reviewStatus.reasonLabel')}: {own.lastReviewNotes}
        </p>
      )}
    </DetailSection>
  )
}
