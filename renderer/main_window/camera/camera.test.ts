// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleUser } from '#renderer/testing'
import { accountEndpoints } from '#shared/cloud'
import { followCameraSwitch } from './index.ts'

test('the panel has the camera controls turned on, beside what else is on', async () => {
  const bridge = new FakeBridge()
  Object.assign(window, { norvanta: bridge })
  const userPreferences = { isWarningConflictIndicatorsOptOut: true, featureFlags: ['enableMetrics'] }
  const cloud = new FakeCloud().answer(accountEndpoints.updateUserPreferences, ({ content }) => ({
    ...sampleUser,
    userPreferences: content,
  }))
  useCurrentUserStore.setState({ currentUser: { ...sampleUser, userPreferences } })
  followCameraSwitch()
  bridge.emit('panel-enable-camera-controls')
  await vi.waitFor(() =>
    expect(useCurrentUserStore.getState().isFeatureFlagEnabled('enableCameraControls')).toBe(true),
  )
  expect(cloud.callsOf(accountEndpoints.updateUserPreferences)).toMatchObject([
    { content: { ...userPreferences, featureFlags: ['enableMetrics', 'enableCameraControls'] } },
  ])
})
