// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls/devices'
import { useProfilesStore } from '#renderer/controls/profiles'
import { show } from '#renderer/design-system/testing'
import { FakeBridge, FakeCloud, sampleDevice, sampleProfile } from '#renderer/testing'
import { ApiResult, deviceEndpoints, profileEndpoints } from '#shared/cloud'
import { ProfileSelector } from './index.ts'

const mail = sampleProfile('Mail', { isPublic: true })

let cloud: FakeCloud
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  useProfilesStore.getState().clearProfiles()
  useDeviceStore.getState().clearDevices()
  cloud = new FakeCloud()
    .answer(deviceEndpoints.updateDeviceProfile, ({ content }) => sampleDevice('desk', content))
    .answer(profileEndpoints.getPublicProfileById, mail)
  useProfilesStore.getState().addProfile(sampleProfile('Games'))
  useProfilesStore.getState().setDefaultProfiles([mail])
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

const field = () => screen.getByLabelText<HTMLInputElement>('Current Controls')
const choose = async (name: string) => {
  fireEvent.change(field(), { target: { value: name } })
  await act(async () => fireEvent.click(screen.getByRole('option', { name })))
}
const hold = (more = {}) =>
  useDeviceStore.getState().setDevices([sampleDevice('desk', { currentProfile: null, ...more })])

test('shows what the device runs, or how it gets something', async () => {
  hold()
  show(<ProfileSelector deviceId="desk" />)
  expect([field().value, field().placeholder]).toEqual(['', 'Select a control to begin'])
  act(() => hold({ defaultProfileId: 'mail', modifiedDate: '2031' }))
  await waitFor(() => expect(field().value).toBe('Mail'))
  act(() => hold({ currentProfile: sampleProfile('Games'), modifiedDate: '2032' }))
  expect(field().value).toBe('Games (Custom)')
})

test('a choice is kept from automatic switching, and a refused one is told', async () => {
  const { showSuccess, showError } = useAlertsStore.getState()
  const told = { showSuccess: vi.fn(showSuccess), showError: vi.fn(showError) }
  useAlertsStore.setState(told)
  const device = { isAutoProfileSwitchingEnabled: true }
  hold(device)
  useDeviceStore.setState({ virtualDeviceId: 'desk' })
  cloud.answer(deviceEndpoints.updateDeviceProfile, sampleDevice('desk', device))
  show(<ProfileSelector deviceId="desk" />)
  expect(field().placeholder).toBe('Switch to another app to see controls')
  await choose('Mail')
  expect(cloud.callsOf(deviceEndpoints.updateDeviceProfile)[0]?.content).toEqual({ defaultProfileId: 'mail' })
  expect(told.showSuccess).toHaveBeenCalledWith('Automatic Control Switching is temporarily turned off.')
  expect(useDeviceStore.getState().isAutoProfileSwitchingDisabled()).toBe(true)
  cloud.answer(deviceEndpoints.updateDeviceProfile, ApiResult.NotFound())
  await choose('Games (Custom)')
  expect(told.showError).toHaveBeenCalledWith('You do not have permission to use these app controls.')
  useAlertsStore.setState({ showSuccess, showError })
})
