import { onRendererEvent } from '#renderer/messaging'
import { useOrganizationStore } from '#renderer/session'
import { hasRight, type OrganizationMembership } from '#shared/cloud'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useProfilesStore } from './profiles-store.ts'

/** The organizations whose app controls the person sees. */
const seenOrganizations = ({ memberships }: { memberships: readonly OrganizationMembership[] }): string =>
  memberships
    .filter(
      (one) => hasRight(one, 'canAccessOrganizationProfiles') || hasRight(one, 'canEditOrganizationProfiles'),
    )
    .map(({ organizationId }) => organizationId)
    .join()

/** Takes over what editors in this window and other devices do to profiles; the result ends it. */
export const followProfileChanges = (): (() => void) => {
  const { getProfiles, addProfile, updateProfile, removeLocalProfile, deleteProfile, setDefaultProfiles } =
    useProfilesStore.getState()
  return together(
    useOrganizationStore.subscribe((now, before) => {
      if (before.isInitialized && now.isInitialized && seenOrganizations(now) !== seenOrganizations(before))
        void getProfiles()
    }),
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
