import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { RichDialog } from '#renderer/design-system/dialogs'
import { RatingInput } from './rating-input.tsx'
import { publicAverageOf, type RatingStats, RatingSummary } from './rating-summary.tsx'

interface RatingReviewDialogProps {
  /** Name of what is rated. */
  subject: string
  /** What others think of it. */
  stats: Pick<RatingStats, 'averageRating' | 'ratingCount'>
  initialRating?: number | null
  submitting?: boolean
  onSubmit(rating: number): void
  onClose(): void
}

/** Asks for stars. It begins anew with each opening. */
export const RatingReviewDialog = ({
  subject,
  stats,
  initialRating,
  submitting = false,
  onSubmit,
  onClose,
}: RatingReviewDialogProps) => {
  const { t } = useTranslation()
  const [rating, setRating] = useState(initialRating ?? 0)
  // The name was chosen by others, so it is put in as a text and never read for tags.
  const [before, after] = t('common:rating.review.subtitle', { subject: '' }).split('<strong></strong>')
  return (
    <RichDialog
      open
      fullWidth
      maxWidth="xs"
      title={t('common:rating.review.title')}
      subtitle={
        <>
          {before}
          <strong>{subject}</strong>
          {after}
        </>
      }
      onConfirm={() => onSubmit(rating)}
      confirmButtonText={t('common:rating.review.submit')}
      confirmDisabled={rating === 0 || submitting}
      onCancel={onClose}
      cancelDisabled={submitting}
      onClose={onClose}
    >
      {publicAverageOf(stats) !== undefined && <RatingSummary {...stats} />}
      <RatingInput rating={rating} disabled={submitting} onRatingChange={setRating} />
    </RichDialog>
  )
}
