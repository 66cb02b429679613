import { useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls/devices'
import { sendFromRenderer } from '#renderer/messaging'
import { useAuthStore } from '#renderer/session'
import { VIRTUAL_DEVICE_ID } from '#shared/session'

export type StartupStatus = 'ready' | 'failed' | 'loading'

interface StartupState {
  /** The caller still has something to do. */
  isLoading: boolean
  isDeviceStoreInitialized: boolean
  isDataLoadComplete: boolean
  virtualDeviceId: string | null
  /** Without a way out there is no use in calling it a failure. */
  canSignOut: boolean
}

export const resolveStartupStatus = (state: StartupState): StartupStatus => {
  if (!state.isLoading && state.isDeviceStoreInitialized && state.virtualDeviceId) return 'ready'
  return state.canSignOut && state.isDataLoadComplete && !state.virtualDeviceId ? 'failed' : 'loading'
}

interface FailedStartup {
  isSignedIn: boolean
  isDeviceStoreInitialized: boolean
  deviceCount: number
}

/** Tells failed starts in the field apart. */
export const resolveStartupFailureReason = (startup: FailedStartup): string => {
  if (!startup.isSignedIn) return 'not-signed-in'
  if (!startup.isDeviceStoreInitialized) return 'device-store-uninitialized'
  return startup.deviceCount === 0 ? 'no-devices-returned' : 'virtual-device-missing'
}

const reportFailure = () => {
  const { isInitialized, devices, errors } = useDeviceStore.getState()
  const { isAuthenticated, errors: signInErrors } = useAuthStore.getState()
  sendFromRenderer('shell-report-problem', {
    message: 'Virtual controller unavailable after startup. Showing splash loader',
    details: {
      startupFailureReason: resolveStartupFailureReason({
        isSignedIn: isAuthenticated,
        isDeviceStoreInitialized: isInitialized,
        deviceCount: devices.length,
      }),
      signedIn: isAuthenticated,
      deviceStoreInitialized: isInitialized,
      hasStoredVirtualDeviceId: localStorage.getItem(VIRTUAL_DEVICE_ID) !== null,
      deviceCount: devices.length,
      deviceErrorCount: errors.length,
      signInErrorCount: signInErrors.length,
    },
  })
}

/** Whether this window can act: only once this computer's own device is known. */
export const useStartupStatus = (caller: { isLoading: boolean; canSignOut: boolean }): StartupStatus => {
  const isDeviceStoreInitialized = useDeviceStore((state) => state.isInitialized)
  const virtualDeviceId = useDeviceStore((state) => state.virtualDeviceId)
  const isDataLoadComplete = useAuthStore((state) => state.isLoadingDataComplete)
  const status = resolveStartupStatus({
    ...caller,
    isDeviceStoreInitialized,
    virtualDeviceId,
    isDataLoadComplete,
  })
  useEffect(() => {
    if (status === 'failed') reportFailure()
  }, [status])
  return status
}
