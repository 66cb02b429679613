import { useState } from 'react'
import { type Rate, RatingReviewDialog } from './rating-review-dialog.tsx'
import { RatingSummary, type RatingSummaryProps } from './rating-summary.tsx'

interface RatingBlockProps extends Omit<RatingSummaryProps, 'onClick'> {
  subject: string
  myRating?: number | null
  onRate: Rate
}

/** What people think of an entry; a press on it asks for one's own stars. */
export const RatingBlock = ({ subject, myRating, onRate, ...summary }: RatingBlockProps) => {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <RatingSummary {...summary} onClick={() => setIsOpen(true)} />
      {isOpen && (
        <RatingReviewDialog
          subject={subject}
          stats={summary}
          initialRating={myRating}
          onRate={onRate}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}
