import { useEffect, useState } from 'react'
import { usePublicProfilesStore } from '#renderer/controls/profiles'
import type { UserDevice, UserDeviceProfile } from '#shared/devices'

/** What a device runs: a profile of the account, or else a ready-made one, which may have to be fetched. */
export const useShownProfile = (device: UserDevice | undefined): UserDeviceProfile | null => {
  const defaultProfileId = device?.defaultProfileId
  const [chosen, setChosen] = useState<UserDeviceProfile | null>(null)
  useEffect(() => {
    setChosen(null)
    if (!defaultProfileId) return
    let isLeft = false
    const load = async () => {
      const profile = await usePublicProfilesStore.getState().getProfile(defaultProfileId)
      if (!isLeft) setChosen(profile)
    }
    void load()
    return () => {
      isLeft = true
    }
  }, [defaultProfileId])
  return device?.currentProfile ?? chosen
}
