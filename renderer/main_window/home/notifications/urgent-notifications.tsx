import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ContentNotificationWrap } from '#renderer/design-system/notices'
import { useNotificationStore } from '#renderer/session'
import type { UserNotification } from '#shared/cloud'
import { NotificationRow } from './notification-row.tsx'

const Notices = styled(ContentNotificationWrap)`
  margin-top: 0;
`

const isUrgent = ({ priority = '', enforceRead }: UserNotification) =>
  enforceRead || ['high', 'urgent', 'critical'].includes(priority.toLowerCase())

/** What must not be missed, until it was read. */
export const UrgentNotifications = () => {
  const { t } = useTranslation()
  const urgent = useNotificationStore((state) => state.unreadNotifications).filter(isUrgent)
  if (urgent.length === 0) return null
  return (
    <Notices as="section" aria-label={t('common:notifications.title')}>
      {urgent.map((notification) => (
        <NotificationRow key={notification.id} {...notification} />
      ))}
    </Notices>
  )
}
