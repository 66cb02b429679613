// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useDeviceStore } from '#renderer/controls/devices'
import { show } from '#renderer/design-system/testing'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { sampleDevice } from '#renderer/testing'
import { subscribe } from '#shared/events'
import { HubStatusPopover, RemoteLinkStatus } from './index.ts'
import { linkStateOf } from './link-state.ts'

beforeEach(() => {
  useDeviceStore.setState({ devices: [sampleDevice('phone', { nameOverride: 'My phone' })] })
  useCurrentUserStore.setState({ signalRConnected: false, restrictions: null })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

const link = {
  isHubConnected: true,
  isRemoteControlDisabled: false,
  isAboutDevice: false,
  device: undefined,
  isDeviceNamed: false,
}
const away = { isConnected: false }
test.each([
  ['a connected hub', {}, 'signalR.connected', undefined],
  ['a hub that is away', { isHubConnected: false }, 'signalR.disconnected', 'reconnect'],
  [
    'a hub that may not be used',
    { isHubConnected: false, isRemoteControlDisabled: true },
    'organization.restrictions.isRemoteControlDisabled.title',
    undefined,
  ],
  ['a device that is away', { isAboutDevice: true, device: away }, 'signalR.disconnectedDevice', 'swap'],
  [
    'a device that is away together with the hub',
    { isAboutDevice: true, device: away, isHubConnected: false },
    'signalR.disconnectedDevice',
    'reconnect',
  ],
  ['a device that is gone', { isAboutDevice: true, isDeviceNamed: true }, 'signalR.unlinkedDevice', 'swap'],
  [
    'a hub that is away from the page of a device',
    { isHubConnected: false, isDeviceNamed: true },
    'signalR.disconnectedDevice',
    'reconnect',
  ],
])('%s', (_, state, title, remedy) => {
  const { titleKey, remedy: offered } = linkStateOf({ ...link, ...state })
  expect([titleKey, offered]).toEqual([`common:${title}`, remedy])
})

test('connecting anew is asked for once, until it may have failed', () => {
  vi.useFakeTimers()
  const onReconnect = vi.fn()
  const end = subscribe('force-reconnect', onReconnect)
  show(<RemoteLinkStatus />)
  const button = () => screen.getByRole('button')
  fireEvent.click(button())
  fireEvent.click(button())
  expect(onReconnect).toHaveBeenCalledOnce()
  act(() => vi.advanceTimersByTime(10_000))
  fireEvent.click(button())
  expect(onReconnect).toHaveBeenCalledTimes(2)
  end()
})

test('the toolbar shows the state of the hub, but only to somebody who is signed in', () => {
  show(<HubStatusPopover />)
  expect(screen.queryByRole('button')).toBeNull()
  act(() => useAuthStore.setState({ isAuthenticated: true }))
  expect(screen.getByRole('button', { name: 'Not connected' })).toBeTruthy()
  act(() => useCurrentUserStore.setState({ signalRConnected: true }))
  expect(screen.getByRole('button', { name: 'Connected' })).toBeTruthy()
})
