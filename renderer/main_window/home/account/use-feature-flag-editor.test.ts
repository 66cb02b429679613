// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useDeviceStore } from '#renderer/controls'
import { FakeBridge, FakeCloud, sampleDevice, serveDevices } from '#renderer/testing'
import { deviceEndpoints } from '#shared/cloud'
import { defaultExpressionSettings } from '#shared/devices'
import { useFeatureFlagEditor } from './use-feature-flag-editor.ts'

const headMouse = 'enableHeadMouseMode'
const movedByHead = (id: string) =>
  sampleDevice(id, { expressionSettings: { ...defaultExpressionSettings, mouseMoveMode: 'SpeedBoost' } })

test('the list changes at once, and a head mouse that is turned off stops on every device', async () => {
  Object.assign(window, { norvanta: new FakeBridge() })
  const cloud = serveDevices(new FakeCloud())
  useDeviceStore.setState({ devices: [movedByHead('desk'), sampleDevice('plain'), movedByHead('laptop')] })
  const { result } = renderHook(() => useFeatureFlagEditor(['enableMetrics']))
  const finish = () => result.current.handleExtendedFeatureFlagChange()
  const changed = () => cloud.callsOf(deviceEndpoints.updateDevice).map(({ params }) => params.deviceId)

  act(() => {
    result.current.updateFeatureFlags(headMouse, true)
    result.current.updateFeatureFlags(headMouse, true)
    result.current.updateFeatureFlags('enableMetrics', false)
  })
  expect(result.current.featureFlags).toEqual([headMouse])
  expect((await finish()).resultType).toBe('Ok')
  expect(changed()).toEqual([])

  act(() => result.current.updateFeatureFlags(headMouse, false))
  const error = vi.spyOn(console, 'error').mockReturnValue()
  cloud.answer(deviceEndpoints.updateDevice, () => Promise.reject(new Error('Broken')))
  expect((await finish()).resultType).toBe('Unexpected')
  expect(error).toHaveBeenCalledOnce()

  serveDevices(cloud, movedByHead('desk'), movedByHead('laptop'))
  expect((await finish()).resultType).toBe('Ok')
  expect(changed().slice(1)).toEqual(['desk', 'laptop'])
  const settings = useDeviceStore.getState().getLocalDevice('laptop')?.expressionSettings
  expect(settings).toMatchObject({ mouseMoveMode: 'Off', smiling: 50 })
  expect(settings).not.toHaveProperty('mouseMoveUpExpression')
  expect((await finish()).resultType).toBe('Ok')
  expect(changed()).toHaveLength(3)
})
