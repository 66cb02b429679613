import type { UserNotification } from '#shared/cloud'
import { NotificationList } from './notification-list.tsx'
import { NotificationRow } from './notification-row.tsx'

const news: UserNotification = {
  id: 'gallery-news',
  title: 'Norvanta reads texts aloud in seven languages',
  subtitle: 'Every language has a voice of its own.',
  markdown: `Choose it with your **voice language**.

| Language | Voices |
| - | - |
| German | 3 |
| French | 2 |

[What else is new](https://norvanta.example)`,
  notificationType: 'Info',
  startDate: '2026-01-01T00:00:00Z',
  isRead: false,
}

export const Center = () => (
  <NotificationList notifications={[news, { ...news, id: 'gallery-seen', isRead: true }]} />
)

export const Nothing = () => <NotificationList notifications={[]} />

export const Urgent = () => (
  <>
    <NotificationRow {...news} />
    <NotificationRow {...news} notificationType="Error" />
  </>
)
