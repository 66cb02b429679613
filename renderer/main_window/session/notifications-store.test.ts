// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeBridge, FakeCloud } from '#renderer/testing'
import { ApiResult, notificationEndpoints, type UserNotification } from '#shared/cloud'
import { notificationsSignOut, useNotificationStore } from './index.ts'

const notification = (id: string, isRead = false): UserNotification => ({
  id,
  isRead,
  title: id,
  notificationType: 'Info',
  startDate: '2030-01-01T00:00:00Z',
})

let cloud: FakeCloud
const store = () => useNotificationStore.getState()
const ids = () => [store().notifications, store().unreadNotifications].map((all) => all.map(({ id }) => id))

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  Object.assign(window, { norvanta: new FakeBridge() })
  notificationsSignOut.forget()
  cloud = new FakeCloud().answer(notificationEndpoints.getUserNotificationsAll, [
    notification('old', true),
    notification('new'),
  ])
  await store().initializeFromRemote()
})

test('a notification that was read counts no longer, and one that is unknown changes nothing', async () => {
  expect(ids()).toEqual([['old', 'new'], ['new']])
  cloud.answer(notificationEndpoints.markNotificationRead, ({ params }) =>
    notification(params.notificationId ?? '', true),
  )
  await store().markNotificationRead('elsewhere')
  expect(ids()).toEqual([['old', 'new'], ['new']])
  await store().markNotificationRead('new')
  expect(ids()).toEqual([['old', 'new'], []])
})

test('a failed load keeps what was there and says so', async () => {
  cloud.silence()
  await store().initializeFromRemote()
  expect(ids()).toEqual([['old', 'new'], ['new']])
  expect(store()).toMatchObject({ errors: ['Failed to load notifications'], loading: false })
})

test('whatever comes of a new notification, all are loaded again', async () => {
  cloud.answer(notificationEndpoints.generateNotification, ApiResult.Invalid('No'))
  await store().generateNotification({ title: 'New', notificationType: 'Info' })
  expect(store()).toMatchObject({ errors: ['Failed to generate notification'] })
  expect(cloud.callsOf(notificationEndpoints.getUserNotificationsAll)).toHaveLength(2)
})
