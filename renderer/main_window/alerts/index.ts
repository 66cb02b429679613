/**
 * What a window tells of by itself: short outcomes as toasts, lasting conditions as banners.
 *
 * For others:
 * - `useAlertsStore`: telling people something, whichever page they are on
 */

export { AlertSnackbar } from './alert-snackbar.tsx'
export { followAlertTopics, useAlertsStore } from './alerts-store.ts'
export { BannerList } from './banner-list.tsx'
export { useResendEmailVerification } from './use-resend-email-verification.ts'
