import { expect, test } from 'vitest'
import { resolveStartupFailureReason, resolveStartupStatus } from './startup-status.ts'

const ready = {
  isLoading: false,
  isDeviceStoreInitialized: true,
  isDataLoadComplete: true,
  virtualDeviceId: 'computer',
  canSignOut: true,
}

test.each([
  [{}, 'ready'],
  [{ isDataLoadComplete: false }, 'ready'],
  [{ isLoading: true }, 'loading'],
  [{ virtualDeviceId: null }, 'failed'],
  [{ virtualDeviceId: null, canSignOut: false }, 'loading'],
  [{ virtualDeviceId: null, isDataLoadComplete: false }, 'loading'],
] as const)('a start with %j is %s', (changes, status) => {
  expect(resolveStartupStatus({ ...ready, ...changes })).toBe(status)
})

test.each([
  [false, false, 0, 'not-signed-in'],
  [true, false, 2, 'device-store-uninitialized'],
  [true, true, 0, 'no-devices-returned'],
  [true, true, 2, 'virtual-device-missing'],
])(
  'signed in: %s, store: %s, devices: %i means %s',
  (isSignedIn, isDeviceStoreInitialized, deviceCount, reason) => {
    expect(resolveStartupFailureReason({ isSignedIn, isDeviceStoreInitialized, deviceCount })).toBe(reason)
  },
)
