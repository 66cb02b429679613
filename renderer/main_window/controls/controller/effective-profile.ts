import { usePublicProfilesStore } from '#renderer/controls/profiles'
import type { UserDevice, UserDeviceProfile } from '#shared/devices'

/** What a device runs: its own profile, or else the public one that was chosen for it. */
export const effectiveProfileOf = async (
  device: UserDevice | undefined,
): Promise<UserDeviceProfile | null> => {
  if (!device) return null
  if (device.currentProfile) return device.currentProfile
  return device.defaultProfileId
    ? usePublicProfilesStore.getState().getProfile(device.defaultProfileId)
    : null
}
