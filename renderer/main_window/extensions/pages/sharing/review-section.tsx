import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { DetailSection, reviewStatusChip } from '#renderer/extensions/entries'
import type { Publication } from '#renderer/extensions/registry'

const Text = styled.p`
  margin: 0;
  font-size: 0.875rem;
  overflow-wrap: anywhere;

  & + & {
    margin-top: 0.5rem;
  }
`

/** What became of the person's own entry in the marketplace, with the reviewer's words. */
export const ReviewSection = ({ publication: { own } }: { publication: Publication }) => {
  const { t } = useTranslation()
  const chip = own && reviewStatusChip(t, own.publicationStatus)
  if (!chip) return null
  return (
    <DetailSection title={t('common:extensions.reviewStatus.section')}>
      <Text>{chip.title}</Text>
      {own.lastReviewNotes && (
        <Text>
          {t('common:extensions.reviewStatus.reasonLabel')}: {own.lastReviewNotes}
        </Text>
      )}
    </DetailSection>
  )
}
