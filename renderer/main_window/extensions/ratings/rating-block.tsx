import { useState } from 'react'
import { RatingReviewDialog } from './rating-review-dialog.tsx'
import { RatingSummary, type RatingSummaryProps } from './rating-summary.tsx'

interface RatingBlockProps extends Omit<RatingSummaryProps, 'onClick'> {
  subject: string
  myRating?: number | null
  /** The dialog stays open when this fails. */
  onSubmit(rating: number): Promise<void>
}

/** What people think of an entry; a press on it asks for one's own stars. */
export const RatingBlock = ({ subject, myRating, onSubmit, ...summary }: RatingBlockProps) => {
  const [isOpen, setIsOpen] = useState(false)
  const [isSubmitting, setIsSubmitting] = useState(false)
  const submit = async (rating: number) => {
    setIsSubmitting(true)
    try {
      await onSubmit(rating)
      setIsOpen(false)
    } catch (error) {
      console.error('A rating could not be sent:', error)
    } finally {
      setIsSubmitting(false)
    }
  }
  return (
    <>
      <RatingSummary {...summary} onClick={() => setIsOpen(true)} />
      {isOpen && (
        <RatingReviewDialog
          subject={subject}
          stats={summary}
          initialRating={myRating}
          submitting={isSubmitting}
          onSubmit={(rating) => void submit(rating)}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}
