import { BannerCard, NotificationListingWrap } from '#renderer/design-system/notices'
import { useAlertsStore } from './alerts-store.ts'
import { EmailVerificationBanner } from './email-verification-banner.tsx'
import { useOfflineBanner } from './use-offline-banner.ts'

/** The conditions that last, above a page's content. */
export const BannerList = () => {
  const banners = useAlertsStore(({ bannersArray }) => bannersArray)
  useOfflineBanner()

  return (
    <>
      <EmailVerificationBanner />
      {banners.length > 0 && (
        <NotificationListingWrap as="section" aria-live="polite">
          {banners.map(({ id, timeout, ...banner }) => (
            <BannerCard key={id} {...banner} />
          ))}
        </NotificationListingWrap>
      )}
    </>
  )
}
