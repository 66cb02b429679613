import { RatingBlock } from './rating-block.tsx'
import type { Rate } from './rating-review-dialog.tsx'
import { type RatingStats, RatingSummary } from './rating-summary.tsx'

interface ExtensionRatingSummaryProps extends Omit<RatingStats, 'commentCount'> {
  /** Name of the entry. */
  title: string
  myRating?: number | null
  /** Left out when the person may not rate it. */
  onRate?: Rate
}

/** The rating of an entry of the registry, as short as cards need it. */
export const ExtensionRatingSummary = ({
  title,
  myRating,
  installCount,
  onRate,
  ...stats
}: ExtensionRatingSummaryProps) =>
  onRate ? (
    <RatingBlock {...stats} compact showEmptyRating subject={title} myRating={myRating} onRate={onRate} />
  ) : (
    <RatingSummary {...stats} compact showEmptyRating installCount={installCount} />
  )
