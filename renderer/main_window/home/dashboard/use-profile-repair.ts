import { useEffect } from 'react'
import {
  findOwnComputer,
  getFallbackProfile,
  useCurrentDeviceStore,
  useDeviceStore,
  useProfilesStore,
} from '#renderer/controls'
import { pageValues } from '#renderer/messaging'
import { subscribe } from '#shared/events'
import { sharedPromise } from '#shared/lib'

/** The profile that this computer should run, if it runs none: the one before, or else the usual one. */
const missingProfile = async () => {
  const { id, previousProfileId } = useCurrentDeviceStore.getState()
  const device = findOwnComputer()
  const { allProfiles } = useProfilesStore.getState()
  if (!device || id !== device.id || allProfiles.length === 0) return null
  // Whatever somebody chose stays, also while it is still being loaded.
  if (device.currentProfile || device.defaultProfileId) return null
  const previous = allProfiles.find((profile) => profile.id === previousProfileId)
  const profile = previous ?? (await getFallbackProfile(pageValues().processOS))
  return profile && { deviceId: device.id, profile }
}

/** A second answer to the same lack would undo what somebody chose meanwhile. */
const repair = sharedPromise(async () => {
  const missing = await missingProfile()
  if (missing) await useDeviceStore.getState().setDeviceProfile(missing.deviceId, missing.profile)
})

/** Gives this computer a profile when it has lost its own: without one no command of a profile works. */
export const useProfileRepair = (): void => {
  const allProfiles = useProfilesStore((state) => state.allProfiles)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list may hold the profile that was missing.
  useEffect(() => {
    void repair()
    return subscribe('currentDeviceUpdated', () => void repair())
  }, [allProfiles])
}
