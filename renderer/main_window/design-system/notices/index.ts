/** What tells the user something in colour: toasts, banners, notifications, missing permissions. */
export { AlertToast } from './alert-toast.tsx'
export { BannerCard } from './banner-card.tsx'
export { InfoBanner } from './info-banner.tsx'
export { Note } from './note.tsx'
export { Notice } from './notice.tsx'
export * from './notification-styles.ts'
export { PermissionNotice } from './permission-notice.tsx'
