import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { readCopy } from '#renderer/session'
import type { DevicePlatform, UserDeviceProfile } from '#shared/devices'
import { DEVICE_CURRENT_PROFILE } from '#shared/session'
import { useProfilesStore } from './profiles-store.ts'
import { usePublicProfilesStore } from './public-profiles-store.ts'

const isProfile = (copy: unknown): copy is UserDeviceProfile =>
  typeof copy === 'object' && copy !== null && 'configuration' in copy

/** What this computer runs while it has no profile of its own; null for every other device. */
export const getFallbackProfile = async (platform: DevicePlatform): Promise<UserDeviceProfile | null> => {
  const { id, currentProfile } = useCurrentDeviceStore.getState()
  const { virtualDeviceId, getLocalDevice } = useDeviceStore.getState()
  if (id && id !== virtualDeviceId) return null
  if (currentProfile) return currentProfile
  const stored = readCopy(DEVICE_CURRENT_PROFILE)
  if (isProfile(stored)) return stored

  const device = getLocalDevice(virtualDeviceId)
  if (!device) return null
  if (device.currentProfile) return device.currentProfile
  const chosen =
    device.defaultProfileId && (await usePublicProfilesStore.getState().getProfile(device.defaultProfileId))
  if (chosen) return chosen
  const { allProfiles, isPlatformSupportedProfile } = useProfilesStore.getState()
  return (
    allProfiles.find((profile) => isPlatformSupportedProfile(profile, platform)) ?? allProfiles[0] ?? null
  )
}
