// @vitest-environment happy-dom

import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { ThemeContextLoader } from '#renderer/design-system'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleUser, servePreferences } from '#renderer/testing'
import { ApiResult, accountEndpoints } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { ChangePasswordSetting } from './change-password-setting.tsx'
import { usePasswordManager } from './use-password-manager.ts'
import { UserPreferencesSettings } from './user-preferences-settings.tsx'

setI18n(i18n)
let cloud: FakeCloud
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  cloud = new FakeCloud()
  useAlertsStore.setState({ error: null, success: null })
})

const save = async (oldPassword: string, newPassword: string, confirmation: string) => {
  const { result } = renderHook(usePasswordManager)
  act(() => {
    result.current.setOldPassword(oldPassword)
    result.current.setNewPassword(newPassword)
    result.current.setConfirmNewPassword(confirmation)
  })
  await act(() => result.current.handleSavePassword())
  const { error, success } = useAlertsStore.getState()
  return { told: error ?? success, left: result.current.oldPassword }
}

test.each([
  ['', '', '', 'Old password is required.'],
  ['old', '', '', 'New password is required.'],
  ['old', 'new', 'other', 'Passwords do not match.'],
])('the passwords "%s", "%s" and "%s" are not sent', async (old, fresh, again, problem) => {
  expect(await save(old, fresh, again)).toEqual({ told: problem, left: old })
  expect(cloud.callsOf(accountEndpoints.updatePassword)).toEqual([])
})

test('a new password empties the fields, and a refused one says why', async () => {
  cloud.answer(accountEndpoints.updatePassword, {
    ...ApiResult.Invalid('Too short'),
    errors: ['Too short', 'Too old'],
  })
  expect(await save('old', 'new', 'new')).toEqual({ told: 'Too short, Too old', left: 'old' })
  useAlertsStore.setState({ error: null })
  cloud.answer(accountEndpoints.updatePassword, {})
  expect(await save('old', 'new', 'new')).toEqual({ told: 'Password updated.', left: '' })
})

test('a new password is sent once, also when somebody presses twice', async () => {
  cloud.answer(accountEndpoints.updatePassword, {})
  render(
    <ThemeContextLoader>
      <ChangePasswordSetting />
    </ThemeContextLoader>,
  )
  fireEvent.click(screen.getByRole('button'))
  const dialog = screen.getByRole('dialog')
  for (const field of dialog.querySelectorAll('input')) fireEvent.change(field, { target: { value: 'new' } })
  const change = within(dialog).getAllByRole('button').at(-1) as HTMLElement
  fireEvent.click(change)
  fireEvent.click(change)
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(cloud.callsOf(accountEndpoints.updatePassword)).toHaveLength(1)
})

test('each preference is saved at once, also when two are switched quickly, and one that can’t be goes back', async () => {
  const userPreferences = { isWarningConflictIndicatorsOptOut: false, featureFlags: ['other'] }
  useCurrentUserStore.setState({
    currentUser: { ...sampleUser, userPreferences },
    userBetaFeatureFlags: ['enableMetrics'],
  })
  servePreferences(cloud, userPreferences)
  render(
    <ThemeContextLoader>
      <UserPreferencesSettings />
    </ThemeContextLoader>,
  )
  const switches = () => screen.getAllByRole<HTMLInputElement>('switch')
  const states = () => switches().map(({ checked }) => checked)
  for (const one of switches()) fireEvent.click(one)
  expect(states()).toEqual([true, true])
  await vi.waitFor(() => expect(cloud.callsOf(accountEndpoints.updateUserPreferences)).toHaveLength(2))
  expect(cloud.callsOf(accountEndpoints.updateUserPreferences)[1]?.content).toEqual({
    isWarningConflictIndicatorsOptOut: true,
    featureFlags: ['other', 'enableMetrics'],
  })
  // A hand that trembles presses twice, before the first press is saved.
  for (const one of switches()) for (const _ of [1, 2]) fireEvent.click(one)
  await vi.waitFor(() => expect(cloud.callsOf(accountEndpoints.updateUserPreferences)).toHaveLength(6))
  expect(cloud.callsOf(accountEndpoints.updateUserPreferences)[5]?.content).toEqual({
    isWarningConflictIndicatorsOptOut: true,
    featureFlags: ['other', 'enableMetrics'],
  })
  await vi.waitFor(() => expect(states()).toEqual([true, true]))
  cloud.answer(accountEndpoints.updateUserPreferences, ApiResult.NoResponse())
  fireEvent.click(switches()[0] as HTMLElement)
  expect(states()).toEqual([false, true])
  await vi.waitFor(() => expect(states()).toEqual([true, true]))
  expect(useAlertsStore.getState().error).toBeTruthy()
})
