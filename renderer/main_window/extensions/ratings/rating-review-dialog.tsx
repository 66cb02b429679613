import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { RichDialog } from '#renderer/design-system/dialogs'
import { RatingInput } from './rating-input.tsx'
import { publicAverageOf, type RatingStats, RatingSummary } from './rating-summary.tsx'

/** Sends the person's stars, and answers whether that worked. */
export type Rate = (rating: number) => Promise<boolean>

interface RatingReviewDialogProps {
  /** Name of what is rated. */
  subject: string
  /** What others think of it. */
  stats: Pick<RatingStats, 'averageRating' | 'ratingCount'>
  initialRating?: number | null
  onRate: Rate
  onClose(): void
}

/** Asks for stars. It begins anew with each opening, and stays open for another try when they can't be sent. */
export const RatingReviewDialog = ({
  subject,
  stats,
  initialRating,
  onRate,
  onClose,
}: RatingReviewDialogProps) => {
  const { t } = useTranslation()
  const [rating, setRating] = useState(initialRating ?? 0)
  const [isSubmitting, setIsSubmitting] = useState(false)
  const submit = async () => {
    setIsSubmitting(true)
    const isSent = await onRate(rating)
    setIsSubmitting(false)
    if (isSent) onClose()
  }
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
      onConfirm={() => void submit()}
      confirmButtonText={t('common:rating.review.submit')}
      confirmDisabled={rating === 0 || isSubmitting}
      onCancel={onClose}
      cancelDisabled={isSubmitting}
      onClose={onClose}
    >
      {publicAverageOf(stats) !== undefined && <RatingSummary {...stats} />}
      <RatingInput rating={rating} disabled={isSubmitting} onRatingChange={setRating} />
    </RichDialog>
  )
}
