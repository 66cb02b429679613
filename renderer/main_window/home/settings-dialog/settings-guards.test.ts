// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { useDeviceStore } from '#renderer/controls'
import { useCurrentUserStore } from '#renderer/session'
import { useDeviceSettingsStore, useLocalSettingsStore } from '#renderer/settings'
import { sampleDevice, sampleUser } from '#renderer/testing'
import { isSettingsGuardActive, type SettingsGuardFlag } from './settings-guards.ts'

beforeEach(() => {
  useLocalSettingsStore.getState().discardDraft()
  useDeviceSettingsStore.getState().initDraft(sampleDevice('computer'))
})

const changeLocal = (path: string, value: unknown) =>
  useLocalSettingsStore.getState().updateDraft(path, value)
const changeDevice = (path: string, value: unknown) =>
  useDeviceSettingsStore.getState().updateDraft(path, value)

test.each<[string | undefined, SettingsGuardFlag[]]>([
  [undefined, ['mouseMoveMode', 'mouseSpeedBoostOrDynamic', 'mouseSpeedBoost', 'mouseDynamicGlide']],
  ['SteadyGlide', ['mouseSpeedBoostOrDynamic', 'mouseSpeedBoost', 'mouseDynamicGlide']],
  ['SpeedBoost', ['mouseDynamicGlide']],
  ['DynamicGlide', ['mouseSpeedBoost']],
])('while the head moves the pointer in the mode %s, %j have no effect', (mode, expected) => {
  changeDevice('expressionSettings.mouseMoveMode', mode)
  const all = ['mouseMoveMode', 'mouseSpeedBoostOrDynamic', 'mouseSpeedBoost', 'mouseDynamicGlide'] as const
  expect(all.filter((flag) => isSettingsGuardActive(flag))).toEqual(expected)
})

test('a choice counts before it is saved', () => {
  expect(isSettingsGuardActive('commandOverlayType')).toBe(true)
  changeLocal('commandOverlayType', 'overlay')
  expect(isSettingsGuardActive('commandOverlayType')).toBe(false)

  changeLocal('holdToDictate', undefined)
  expect(isSettingsGuardActive('holdToDictateDisabled')).toBe(false)
  changeLocal('holdToDictate.enabled', false)
  expect(isSettingsGuardActive('holdToDictateDisabled')).toBe(true)

  changeDevice('genAISettings.disableTextGeneration', true)
  expect(isSettingsGuardActive('disableTextGeneration')).toBe(true)
  expect(isSettingsGuardActive('disableTextGeneration', 'subSection')).toBe(false)
})

test('features of the account and of the device count', () => {
  useCurrentUserStore.setState({ currentUser: null })
  expect(isSettingsGuardActive('enableCameraControls')).toBe(true)
  const userPreferences = { ...sampleUser.userPreferences, featureFlags: ['enableCameraControls'] }
  useCurrentUserStore.setState({ currentUser: { ...sampleUser, userPreferences } })
  expect(isSettingsGuardActive('enableCameraControls')).toBe(false)
  expect(isSettingsGuardActive('enableMetrics')).toBe(true)

  const computer = sampleDevice('computer')
  const able = { ...computer.device, deviceType: { id: 'type', supportsAIWorkflows: true } }
  useDeviceStore.setState({ devices: [{ ...computer, device: able }, sampleDevice('phone')] })
  expect(isSettingsGuardActive('disableAiWorkflows')).toBe(false)
  useDeviceSettingsStore.setState({ selectedDeviceId: 'phone' })
  expect(isSettingsGuardActive('disableAiWorkflows')).toBe(true)
})
