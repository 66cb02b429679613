/** The stars that people give to what others share. */
export { ExtensionRatingSummary } from './extension-rating-summary.tsx'
export { type Rate, RatingReviewDialog } from './rating-review-dialog.tsx'
export { type RatingStats, RatingSummary } from './rating-summary.tsx'
