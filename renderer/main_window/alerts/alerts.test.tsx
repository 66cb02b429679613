// @vitest-environment happy-dom
import { act, cleanup, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { useCurrentUserStore } from '#renderer/session'
import { sampleUser } from '#renderer/testing'
import { ApiResult } from '#shared/cloud'
import { AlertSnackbar, BannerList, useAlertsStore } from './index.ts'

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
  useAlertsStore.setState(useAlertsStore.getInitialState())
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
})

test('a toast is told once, however many layouts show toasts', () => {
  const { update } = show([<AlertSnackbar key="outer" />, <AlertSnackbar key="inner" />])
  act(() => useAlertsStore.setState({ error: 'Not saved', success: '', warning: 'Careful' }))
  const told = () => screen.getAllByRole('alert').map(({ textContent }) => textContent)
  expect(told()).toEqual(['Not saved', 'Careful'])
  update([<AlertSnackbar key="inner" />])
  expect(told()).toEqual(['Not saved', 'Careful'])
})

test('the list tells of a lost network for as long as it is lost', () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  show(<BannerList />)
  screen.getByRole('heading', { name: 'Wi-Fi is disconnected.' })
  onLine.mockReturnValue(true)
  act(() => void window.dispatchEvent(new Event('online')))
  expect(screen.queryByRole('heading')).toBeNull()
})

test('an unverified address is told of, once the account is known and not on its own page', async () => {
  const requestEmailVerificationResend = vi
    .fn()
    .mockResolvedValueOnce(ApiResult.Ok())
    .mockRejectedValueOnce(0)
  const banner = () => screen.queryByRole('heading', { name: 'Email is not verified.' })
  show(<BannerList />)
  expect(banner()).toBeNull()
  act(() => useCurrentUserStore.setState({ currentUser: sampleUser, requestEmailVerificationResend }))
  expect(banner()).not.toBeNull()
  const resend = () => act(async () => screen.getByRole('button', { name: 'Resend Email' }).click())
  await resend()
  expect(useAlertsStore.getState().success).toBe('We have sent you a new verification email.')
  await resend()
  expect(useAlertsStore.getState().error).toContain('There was an error')
  cleanup()
  show(<BannerList />, '/email-not-verified')
  expect(banner()).toBeNull()
})
