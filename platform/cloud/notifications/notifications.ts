import { z } from 'zod'
import type { NotificationRequest, UserNotification } from '#shared/cloud'
import { createUUID } from '#shared/lib'
import type { Collection, Store } from '../store/index.ts'

export const notificationContent = z.object({
  title: z.string().min(1),
  subtitle: z.string().optional(),
  markdown: z.string().optional(),
  notificationType: z.string(),
  isDisabled: z.boolean().optional(),
  priority: z.string().optional(),
  enforceRead: z.boolean().optional(),
}) satisfies z.ZodType<NotificationRequest>

const stored = notificationContent.extend({
  id: z.string().min(1),
  accountId: z.string(),
  isRead: z.boolean(),
  startDate: z.string(),
})

type StoredNotification = z.infer<typeof stored>

const shown = ({ accountId: _, ...notification }: StoredNotification): UserNotification => notification

/** What was posted to the people of this cloud, newest first. */
export class Notifications {
  readonly #records: Collection<StoredNotification>
  readonly #clock: () => number

  private constructor(records: Collection<StoredNotification>, clock: () => number) {
    this.#records = records
    this.#clock = clock
  }

  static async open(store: Store, clock: () => number): Promise<Notifications> {
    return new Notifications(await store.collection('notifications', stored), clock)
  }

  of(accountId: string): UserNotification[] {
    const own = this.#records.filter((notification) => notification.accountId === accountId)
    return own.reverse().map(shown)
  }

  async post(accountId: string, content: NotificationRequest): Promise<UserNotification> {
    const startDate = new Date(this.#clock()).toISOString()
    const notification = { ...content, id: createUUID(), accountId, isRead: false, startDate }
    await this.#records.change((records) => records.set(notification.id, notification))
    return shown(notification)
  }

  async markRead(accountId: string, id: string): Promise<UserNotification | null> {
    return this.#records.change((records) => {
      const notification = records.get(id)
      if (notification?.accountId !== accountId) return null
      const read = { ...notification, isRead: true }
      records.set(id, read)
      return shown(read)
    })
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((records) => {
      for (const [id, notification] of records) if (notification.accountId === accountId) records.delete(id)
    })
  }
}
