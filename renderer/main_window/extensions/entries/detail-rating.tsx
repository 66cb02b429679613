import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { type Rate, RatingReviewDialog, type RatingStats, RatingSummary } from '#renderer/extensions/ratings'

const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.75rem;
`

interface DetailRatingProps {
  subject: string
  stats: RatingStats
  myRating?: number | null
  onRate?: Rate
}

/** What others think of an opened entry, and the way to say what one thinks oneself. */
export const DetailRating = ({ subject, stats, myRating, onRate }: DetailRatingProps) => {
  const { t } = useTranslation()
  const [isReviewing, setIsReviewing] = useState(false)
  const { averageRating, ratingCount, installCount, commentCount } = stats
  const review = () => setIsReviewing(true)
  const shown = { averageRating, ratingCount, installCount, commentCount }
  return (
    <Row>
      <RatingSummary {...shown} showEmptyRating onClick={onRate && review} />
      {onRate && (
        <EasyButton $color="text" startIcon="edit" onClick={review}>
          {t('common:rating.review.write')}
        </EasyButton>
      )}
      {isReviewing && onRate && (
        <RatingReviewDialog
          subject={subject}
          stats={{ averageRating, ratingCount }}
          initialRating={myRating}
          onRate={onRate}
          onClose={() => setIsReviewing(false)}
        />
      )}
    </Row>
  )
}
