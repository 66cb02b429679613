import { useEditProfileStore } from '#renderer/controls/profile-editor'
import type { RouteHandle } from '#renderer/design-system/navigation'

/** On the way to a page of the editor, the profile is called by its name. */
export const profileCrumb: RouteHandle = {
  crumbKey: ':profileId',
  crumbNames: [
    {
      placeholder: ':profileId',
      subscribe: useEditProfileStore.subscribe,
      read: ({ profileId }) => useEditProfileStore.getState().name || profileId,
    },
  ],
}
