import { create } from 'zustand'
import type { ApiResult, NotificationRequest, UserNotification } from '#shared/cloud'
import { messageOf } from '#shared/lib'
import { cloud } from './cloud.ts'
import type { SignOutStep } from './sign-out-steps.ts'

interface NotificationValues {
  notifications: readonly UserNotification[]
  unreadNotifications: readonly UserNotification[]
  loading: boolean
  errors: readonly string[]
}

interface NotificationState extends NotificationValues {
  initializeFromRemote(): Promise<void>
  getUserNotificationsAll(): Promise<void>
  /** Refreshes what is unread alone. */
  getUserNotificationsUnread(): Promise<void>
  markNotificationRead(id: string): Promise<void>
  generateNotification(notification: NotificationRequest): Promise<void>
  setErrors(errors: readonly string[]): void
  setLoading(loading: boolean): void
  setNotifications(notifications: readonly UserNotification[]): void
  setUnreadNotifications(notifications: readonly UserNotification[]): void
}

const unreadOf = (notifications: readonly UserNotification[]) => notifications.filter(({ isRead }) => !isRead)

const nothing: NotificationValues = { notifications: [], unreadNotifications: [], loading: false, errors: [] }

/** The cloud's notifications to the signed-in user. They aren't stored: every window begins without any. */
export const useNotificationStore = create<NotificationState>()((set, get) => {
  const show = (notifications: readonly UserNotification[]) =>
    set({ notifications, unreadNotifications: unreadOf(notifications) })

  const ask = async <Data>(
    call: () => Promise<ApiResult<Data>>,
    use: (data: Data) => void,
    failure: string,
    { log, atEnd }: { log?(problem: unknown): void; atEnd?(): void } = {},
  ) => {
    set({ loading: true })
    try {
      const result = await call()
      if (result.resultType === 'Ok' && result.data !== undefined) use(result.data)
      else {
        set({ errors: [failure] })
        log?.(result)
      }
    } catch (error) {
      set({ errors: [messageOf(error)] })
      log?.(error)
    } finally {
      atEnd?.()
      set({ loading: false })
    }
  }
  const load = (
    call: () => Promise<ApiResult<UserNotification[]>>,
    use: (notifications: UserNotification[]) => void,
  ) =>
    ask(call, use, 'Failed to load notifications', {
      log: (problem) => console.warn('Error initializing notifications:', problem),
    })

  return {
    ...nothing,

    initializeFromRemote: () => get().getUserNotificationsAll(),
    getUserNotificationsAll: () => load(() => cloud().account.getUserNotificationsAll(), show),
    getUserNotificationsUnread: () =>
      load(
        () => cloud().account.getUserNotificationsUnread(),
        (notifications) => set({ unreadNotifications: unreadOf(notifications) }),
      ),

    markNotificationRead: (id) =>
      ask(
        () => cloud().account.markNotificationRead(id),
        (read) => {
          const { notifications } = get()
          if (notifications.some((one) => one.id === id))
            show(notifications.map((one) => (one.id === id ? read : one)))
        },
        'Failed to mark notification as read',
      ),

    generateNotification: (notification) =>
      ask(
        () => cloud().account.generateNotification(notification),
        (created) => show([...get().notifications, created]),
        'Failed to generate notification',
        { atEnd: () => void get().initializeFromRemote() },
      ),

    setErrors: (errors) => set({ errors }),
    setLoading: (loading) => set({ loading }),
    setNotifications: (notifications) => set({ notifications }),
    setUnreadNotifications: (unreadNotifications) => set({ unreadNotifications }),
  }
})

export const notificationsSignOut: SignOutStep = {
  name: 'the notifications',
  forget: () => useNotificationStore.setState(nothing),
}
