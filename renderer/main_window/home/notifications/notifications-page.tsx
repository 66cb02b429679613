import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { BreadcrumbBar } from '#renderer/design-system/headings'
import { scrollToWhenReady } from '#renderer/design-system/hooks'
import { ToolbarPage } from '#renderer/design-system/page'
import { useNotificationStore } from '#renderer/session'
import type { UserNotification } from '#shared/cloud'
import { NotificationList } from './notification-list.tsx'

/** Every route begins at its top first. */
const SETTLE_MS = 150

const newestFirst = (notifications: readonly UserNotification[]) =>
  notifications.toSorted((one, other) => Date.parse(other.startDate) - Date.parse(one.startDate))

/** Everything that was posted to the user. The address may name the one that somebody came for. */
export const NotificationsPage = () => {
  const { t } = useTranslation()
  const { hash } = useLocation()
  const notifications = useNotificationStore((state) => state.notifications)

  useEffect(() => {
    if (hash) scrollToWhenReady(hash.slice(1), { settleMs: SETTLE_MS })
  }, [hash])

  return (
    <ToolbarPage>
      <BreadcrumbBar title={t('common:notifications.center')} />
      <NotificationList notifications={newestFirst(notifications)} />
    </ToolbarPage>
  )
}
