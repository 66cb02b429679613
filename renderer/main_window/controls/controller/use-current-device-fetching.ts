import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { usePublicProfilesStore } from '#renderer/controls/profiles'
import { effectiveProfileOf } from './effective-profile.ts'

/** Binds the window to the device of its route, or to this computer, as it is now. */
export const useCurrentDeviceFetching = (): void => {
  const { t } = useTranslation()
  const { deviceId: routedId } = useParams()
  const virtualDeviceId = useDeviceStore((state) => state.virtualDeviceId)
  const isLoaded = useDeviceStore((state) => state.isInitialized && state.devices.length > 0)
  const isMissing = useDeviceStore((state) => !state.getLocalDevice(routedId ?? null))
  const device = useDeviceStore(
    (state) => state.getLocalDevice(routedId ?? null) ?? state.getLocalDevice(virtualDeviceId),
  )
  // A public profile may come only with these.
  const defaultProfiles = usePublicProfilesStore((state) => state.defaultProfiles)

  useEffect(() => {
    if (isLoaded && routedId && isMissing) useAlertsStore.getState().showError(t('common:device.error.load'))
  }, [isLoaded, routedId, isMissing, t])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the profile is looked up among the default ones.
  useEffect(() => {
    if (!isLoaded || !device) return
    let isWanted = true
    const bind = async () => {
      const profile = await effectiveProfileOf(device)
      if (isWanted) useCurrentDeviceStore.getState().updateDeviceState(device, profile)
    }
    void bind()
    return () => {
      isWanted = false
    }
  }, [isLoaded, device, defaultProfiles])
}
