import { useEffect, useRef } from 'react'
import { useParams } from 'react-router'
import { isOnlyCopied, useProfilesStore } from '#renderer/controls/profiles'
import { spokenLocale } from '#renderer/session'
import { i18n } from '#shared/localization'
import { useEditProfileStore } from './edit-profile-store.ts'
import { isSameVersion } from './versions.ts'

const startBlank = () => {
  useEditProfileStore.getState().setDefaultProfile(spokenLocale())
}

/** Whether the editor holds a copy that was made for the page of new profiles. */
const holdsCopy = (): boolean => {
  const { id, name, isPreview } = useEditProfileStore.getState()
  return !id && !isPreview && name !== '' && name !== i18n.t('common:profile.newName')
}

/** Has the editor hold the profile of the route. Unsaved work is never replaced. */
export const useSyncEditProfileFromRoute = (): void => {
  const { profileId } = useParams()
  const allProfiles = useProfilesStore((state) => state.allProfiles)
  const hasChanges = useEditProfileStore((state) => state.hasChanges)
  /** The route that was opened last. What is saved there stays, although it has an id from then on. */
  const opened = useRef<string | null>(null)

  useEffect(() => {
    const route = profileId ?? 'new'
    const isOpening = opened.current !== route
    opened.current = route
    if (hasChanges) return
    const { id, originalProfile, setIsPreview, updateProfileState, unloadProfile } =
      useEditProfileStore.getState()
    const profile = allProfiles.find((other) => other.id === profileId)
    if (route === 'new') {
      if (isOpening && !holdsCopy()) startBlank()
    } else {
      if (profile && (id !== profileId || !isSameVersion(profile, originalProfile)))
        updateProfileState(profile)
      // Another profile's content would be taken for this one.
      else if (!profile && isOpening && id !== profileId) unloadProfile()
    }
    setIsPreview(profile !== undefined && !profile.isPublic && isOnlyCopied(profile))
  }, [profileId, allProfiles, hasChanges])
}
