import { onRendererEvent } from '#renderer/messaging'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useProfilesStore } from './profiles-store.ts'

/** Takes over what editors in this window and other devices do to profiles; the result ends it. */
export const followProfileChanges = (): (() => void) => {
  const { addProfile, updateProfile, removeLocalProfile, deleteProfile, setDefaultProfiles } =
    useProfilesStore.getState()
  return together(
    onRendererEvent('hub-profile-created', addProfile),
    // One whose creation was missed comes in as well.
    onRendererEvent('hub-profile-updated', addProfile),
    onRendererEvent('hub-profile-deleted', removeLocalProfile),
    subscribe('userProfileAdded', ({ profile }) => addProfile(profile)),
    subscribe('userProfileUpdated', ({ profile }) => updateProfile(profile)),
    subscribe('userProfileDeleted', ({ profileId }) => void deleteProfile(profileId, true)),
    subscribe('default-profiles-updated', (profiles) => setDefaultProfiles(profiles)),
  )
}
