import type { Notification, NotificationConstructorOptions } from 'electron'
import { createLogger } from '#main/node'
import { cutShort } from '#shared/lib'

const logger = createLogger('[Notifications]:')
/** Systems show no more of a notification, and some refuse a long one. */
const LONGEST_TEXT = 300

export type NotificationMaker = new (options: NotificationConstructorOptions) => Notification

interface Shown {
  readonly title: string
  readonly text: string
  readonly isSilent: boolean
  onClick(): void
}

/** Nobody hears the press on one that was cleared from memory. */
const shown = new Set<Notification>()

/** Has the system tell people something, whichever program they are in. */
export const notify = (
  Notice: NotificationMaker,
  { title, text, isSilent, onClick }: Shown,
): Notification => {
  const notification = new Notice({ title, body: cutShort(text, LONGEST_TEXT), silent: isSilent })
  shown.add(notification)
  notification.on('click', onClick)
  notification.on('close', () => shown.delete(notification))
  notification.on('failed', (_event, reason) => {
    shown.delete(notification)
    logger.warn('The system shows no notification:', reason)
  })
  notification.show()
  return notification
}
