import { useNavigate, useParams } from 'react-router'
import { editorRoute, isSaved, useEditProfileStore } from '#renderer/controls/profile-editor'

/** Saves the open profile. One that gets its id only then goes on under its own path. */
export const useSaveProfile = (): (() => Promise<void>) => {
  const navigate = useNavigate()
  const { profileId } = useParams()
  return async () => {
    const result = await useEditProfileStore.getState().saveChanges()
    const { id, hasChanges } = useEditProfileStore.getState()
    if (isSaved(result) && id && id !== profileId && !hasChanges)
      void navigate(editorRoute(id), { replace: true })
  }
}
