// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, within } from '@testing-library/react'
import { useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { notificationsSignOut, useNotificationStore } from '#renderer/session'
import { FakeBridge, FakeCloud } from '#renderer/testing'
import { notificationEndpoints, type UserNotification } from '#shared/cloud'
import { NotificationsPage } from './notifications-page.tsx'
import { UrgentNotifications } from './urgent-notifications.tsx'

const notification = (title: string, rest: Partial<UserNotification> = {}): UserNotification => ({
  id: title,
  title,
  isRead: false,
  notificationType: 'Info',
  startDate: '2030-01-01T00:00:00Z',
  ...rest,
})
const load = async (...notifications: UserNotification[]) => {
  new FakeCloud()
    .answer(notificationEndpoints.getUserNotificationsAll, notifications)
    .answer(notificationEndpoints.markNotificationRead, ({ params }) =>
      notification(params.notificationId ?? '', { isRead: true }),
    )
  await act(() => useNotificationStore.getState().initializeFromRemote())
}
const Place = () => {
  const { pathname, hash } = useLocation()
  return <output>{pathname + hash}</output>
}
const place = () => screen.getByRole('status').textContent
const titles = () => screen.getAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent)

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  notificationsSignOut.forget()
})
afterEach(cleanup)

test('only what must not be missed stands on the home page, until it was read', async () => {
  await load(
    notification('Capital', { priority: 'Critical' }),
    notification('Forced', { priority: 'normal', enforceRead: true, isDisabled: true }),
    notification('Normal', { priority: 'normal' }),
    notification('Read', { priority: 'urgent', isRead: true }),
  )
  show(
    <>
      <UrgentNotifications />
      <Place />
    </>,
  )
  expect(titles()).toEqual(['Capital', 'Forced'])
  // What is disabled opens nothing, but it can be done with.
  expect(screen.getAllByRole('link').map(({ textContent }) => textContent)).toEqual(['Capital'])
  const [, second] = screen.getAllByRole('button', { name: 'Mark as Read' })
  if (second) fireEvent.click(second)
  await vi.waitFor(() => expect(titles()).toEqual(['Capital']))
  expect(place()).toBe('/')

  // The page would scroll if the key did what it does by itself.
  expect(fireEvent.keyDown(screen.getByRole('link'), { key: ' ' })).toBe(false)
  expect(place()).toBe('/settings/notifications#Capital')
})

test('the notification center shows everything, newest first, and what was seen', async () => {
  await load(
    notification('Old', { startDate: '2029-01-01T00:00:00Z' }),
    notification('New', { startDate: '2031-01-01T00:00:00Z', markdown: '~~Old~~ [Devices](/devices)' }),
    notification('Between', { isRead: true }),
  )
  show(<NotificationsPage />)
  expect(titles()).toEqual(['New', 'Between', 'Old'])
  expect(screen.getByText('Old', { selector: 'del' })).toBeTruthy()
  expect(screen.getByRole('link', { name: 'Devices' }).getAttribute('href')).toBe('#/devices')
  const item = document.getElementById('Old') ?? document.body
  fireEvent.click(within(item).getByRole('button', { name: 'Mark as Read' }))
  await within(item).findByText('Seen')
})

test('without any, it says so once', () => {
  show(<NotificationsPage />)
  expect(screen.getAllByText(/^You have no notifications at this time/)).toHaveLength(1)
})
