import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useTheme } from 'styled-components'
import { BannerCard, NotificationListingWrap } from '#renderer/design-system/notices'

interface ConnectionRestrictedBannerProps {
  /** Another device is being controlled. */
  isRestricted: boolean
  borderless?: boolean
  children: ReactNode
}

/** In the place of what only works on this computer, while another one is being controlled. */
export const ConnectionRestrictedBanner = ({
  isRestricted,
  borderless = false,
  children,
}: ConnectionRestrictedBannerProps) => {
  const { t } = useTranslation()
  const { mode } = useTheme()
  if (!isRestricted) return children
  return (
    <NotificationListingWrap>
      <BannerCard
        borderless={borderless}
        icon="connectionOffline"
        color={mode === 'light' ? 'accent' : 'info'}
        title={t('common:signalR.featureRestricted')}
        subtitle={t('common:signalR.featureRestrictedDescription')}
      />
    </NotificationListingWrap>
  )
}
