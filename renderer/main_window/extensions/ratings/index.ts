/** The stars that people give to what others share. */
export { ExtensionRatingSummary } from './extension-rating-summary.tsx'
export { RatingReviewDialog } from './rating-review-dialog.tsx'
export { type RatingStats, RatingSummary } from './rating-summary.tsx'
