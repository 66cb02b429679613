import type { Nothing } from './account.ts'
import { endpoint, listWith, recordWith } from './rest/index.ts'

/** An announcement to one user, or a notice that has to be read. */
export interface UserNotification {
  id: string
  isRead: boolean
  title: string
  subtitle?: string
  /** The body, in Markdown. */
  markdown?: string
  /** Its weight: "Info", "Warning", "Error" or "Success". */
  notificationType: string
  isDisabled?: boolean
  /** When it was posted. */
  startDate: string
  /** "high", "urgent" and "critical" make it urgent, however they are written. */
  priority?: string
  /** The user is to read it, whatever its priority. */
  enforceRead?: boolean
}

export type NotificationRequest = Omit<UserNotification, 'id' | 'isRead' | 'startDate'>

export const notificationEndpoints = {
  getUserNotificationsAll: listWith(
    endpoint<Nothing, UserNotification[]>('GET', '/api/notifications'),
    'id',
    'title',
  ),
  getUserNotificationsUnread: listWith(
    endpoint<Nothing, UserNotification[]>('GET', '/api/notifications/unread'),
    'id',
    'title',
  ),
  markNotificationRead: recordWith(
    endpoint<Nothing, UserNotification>('PUT', '/api/notifications/:notificationId/read'),
    'id',
    'title',
  ),
  generateNotification: recordWith(
    endpoint<NotificationRequest, UserNotification>('POST', '/api/notifications'),
    'id',
    'title',
  ),
}
