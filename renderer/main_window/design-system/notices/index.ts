/** What tells the user something in colour: toasts, banners, notifications, missing permissions. */
export { AlertSnackbar } from './alert-snackbar.tsx'
export { AlertToast } from './alert-toast.tsx'
export { BannerCard } from './banner-card.tsx'
export { BannerList } from './banner-list.tsx'
export { InfoBanner } from './info-banner.tsx'
export * from './notification-styles.ts'
export { PermissionNotice } from './permission-notice.tsx'
export { useResendEmailVerification } from './use-resend-email-verification.ts'
