/** What tells the user something in colour: toasts, banners, notifications, missing permissions. */
export { AlertSnackbar } from './alert-snackbar.tsx'
export { default as AlertToast } from './alert-toast.tsx'
export { default as BannerCard } from './banner-card.tsx'
export { BannerList } from './banner-list.tsx'
export { default as InfoBanner } from './info-banner.tsx'
export * from './notification-styles.ts'
export { default as PermissionNotice } from './permission-notice.tsx'
