import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { useProfilesStore } from '#renderer/controls/profiles'
import { pageValues, sendFromRenderer } from '#renderer/messaging'
import { isNorvanta } from '#shared/accessibility'
import type { UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'
import { pickAssociatedProfile, resolveAssociatedAppName } from './associated-profile.ts'

const outputDevice = () => {
  const { outputDeviceId, virtualDeviceId, getLocalDevice } = useDeviceStore.getState()
  return getLocalDevice(outputDeviceId ?? virtualDeviceId)
}

/** Has the device that is being controlled run the profile; false when there is none or the cloud refuses. */
const giveProfile = async (profile: UserDeviceProfile): Promise<boolean> => {
  const device = outputDevice()
  if (!device) return false
  return (await useDeviceStore.getState().setDeviceProfile(device.id, profile)).resultType === 'Ok'
}

const runs = (profile: UserDeviceProfile): boolean => {
  const { currentProfile, defaultProfileId } = outputDevice() ?? {}
  return (currentProfile ? currentProfile.id : defaultProfileId) === profile.id
}

/** The profile follows the program in front, where one is made for it. */
export const switchProfileForApp = async (appName: string): Promise<void> => {
  const { associatedProgramsAppNames, associatedProgramsList, allProfiles } = useProfilesStore.getState()
  const { installedAppNames, currentProfile, setPreviousProfileId } = useCurrentDeviceStore.getState()
  const { updateCurrentAppName, isAutoProfileSwitchingDisabled, fallbackToDeviceSwitching } =
    useDeviceStore.getState()
  if (!appName) return
  const isOwnWindow = isNorvanta(appName)
  // Whoever comes from their work to this window finds there what they worked with.
  if (isOwnWindow) setPreviousProfileId(currentProfile?.id ?? null)
  const program = resolveAssociatedAppName(appName, associatedProgramsAppNames, installedAppNames)
  if (program === null) return

  if (!isOwnWindow) {
    setPreviousProfileId(null)
    if (!updateCurrentAppName(program)) return
  }
  const picked = pickAssociatedProfile(program, associatedProgramsList, pageValues().processOS)
  const profile = allProfiles.find(({ id }) => id === picked?.id)
  if (!profile) return
  // What they asked for by name is what this program has anyway: their wish has had its time.
  if (runs(profile)) return fallbackToDeviceSwitching()
  if (isAutoProfileSwitchingDisabled()) return
  if (await giveProfile(profile)) sendFromRenderer('controls-profile-followed', profile.name)
  // The cloud was out of reach, and is asked again when they come back to the program.
  else updateCurrentAppName('')
}

/** Somebody asked for a profile by its name, more or less. From then on it stays, until they work in a
 * program that it is made for. */
export const changeProfileByName = async (name: string): Promise<void> => {
  const { fuzzySearchProfiles, isPlatformSupportedProfile } = useProfilesStore.getState()
  const { isAutoProfileSwitchingDisabled, overrideAppSwitching } = useDeviceStore.getState()
  const { showError, showSuccess } = useAlertsStore.getState()
  const wasFollowing = !isAutoProfileSwitchingDisabled()

  const found = (await fuzzySearchProfiles(name)).filter((profile) =>
    isPlatformSupportedProfile(profile, pageValues().processOS),
  )
  const profile = found.find(({ isPublic }) => !isPublic) ?? found[0]
  if (!profile || !(await giveProfile(profile))) {
    showError(i18n.t('common:customControls.changeProfile.error', { value: name }))
    // They may have said it in the panel, and not see this window.
    return sendFromRenderer('controls-profile-unknown', name)
  }
  if (wasFollowing) {
    overrideAppSwitching()
    showSuccess(i18n.t('common:profile.autoProfileSwitching.overridden'))
  }
  sendFromRenderer('controls-profile-changed', profile.name)
}
