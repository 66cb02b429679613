// @vitest-environment happy-dom

import { cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { FakeBridge } from '#renderer/testing'
import type { KeyboardWorkerStatus } from '#shared/outputs'
import { useDesktopPanelStore } from '../store/index.ts'
import { useKeyboardWorkerStatus } from './index.ts'

const broken: KeyboardWorkerStatus = { status: 'unavailable', isRecovering: true, reason: 'worker' }
let main: FakeBridge
const banners = () => useAlertsStore.getState().bannersArray.map(({ title, color }) => [title, color])

beforeEach(() => {
  main = new FakeBridge({ 'keyboard-status-get': () => broken })
  Object.assign(window, { norvanta: main })
  useAlertsStore.setState({ error: null, success: null })
})
afterEach(cleanup)

test('a keyboard that is out of order is told for as long as it lasts, and aloud only when it happens', async () => {
  renderHook(() => useKeyboardWorkerStatus())
  await expect.poll(banners).toEqual([['Keyboard and mouse control stopped', 'warning']])
  expect(useAlertsStore.getState().error).toBeNull()

  main.emit('keyboard-status', { ...broken, reason: 'permission' })
  expect(banners()).toEqual([['Norvanta cannot control this app', 'error']])
  expect(useAlertsStore.getState().error).toBe('Norvanta cannot control this app')
  expect(useDesktopPanelStore.getState()).toMatchObject({
    isKeyboardError: true,
    keyboardErrorReason: 'permission',
  })

  main.emit('keyboard-status', { status: 'ready', isRecovering: false, reason: 'worker' })
  expect([banners(), useDesktopPanelStore.getState().isKeyboardError]).toEqual([[], false])
  expect(useAlertsStore.getState().success).toMatch(/working again/)
})
