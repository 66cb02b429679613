import { z } from 'zod'
import { notificationEndpoints } from '#shared/cloud'
import { Refusal } from '../http/index.ts'
import type { UserApi } from '../session/index.ts'
import { type Notifications, notificationContent } from './notifications.ts'

const nothing = z.object({})

export const addNotificationRoutes = (api: UserApi, notifications: Notifications): void => {
  api.answer(notificationEndpoints.getUserNotificationsAll, nothing, (_, { accountId }) =>
    notifications.of(accountId),
  )
  api.answer(notificationEndpoints.getUserNotificationsUnread, nothing, (_, { accountId }) =>
    notifications.of(accountId).filter(({ isRead }) => !isRead),
  )
  api.answer(notificationEndpoints.markNotificationRead, nothing, async (_, { accountId }, params) => {
    const notification = await notifications.markRead(accountId, params.notificationId ?? '')
    if (!notification) throw new Refusal('This notification is gone.', 404)
    return notification
  })
  api.answer(notificationEndpoints.generateNotification, notificationContent, (content, { accountId }) =>
    notifications.post(accountId, content),
  )
}
