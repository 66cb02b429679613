import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'
import { ContentNotificationWrap } from '#renderer/design-system/notices'
import type { UserNotification } from '#shared/cloud'
import { NotificationItem } from './notification-item.tsx'

export const NotificationList = ({ notifications }: { notifications?: readonly UserNotification[] }) => {
  const { t } = useTranslation()
  if (!notifications) return null
  if (notifications.length === 0)
    return <EmptyState as="p" icon="notification" iconSize={48} title={t('common:notifications.empty')} />
  return (
    <ContentNotificationWrap>
      {notifications.map((notification) => (
        <NotificationItem key={notification.id} {...notification} />
      ))}
    </ContentNotificationWrap>
  )
}
