import { useNavigate, useParams } from 'react-router'
import {
  editorRoute,
  isSaved,
  UnsavedProfileDialog,
  useEditProfileStore,
} from '#renderer/controls/profile-editor'
import { SaveFooter } from '../frame/save-footer.tsx'
import { DeprecatedHotkeyDialog } from './deprecated-hotkey-dialog.tsx'
import { MacroEditor } from './macro-editor.tsx'

/** The controls of a profile, and what saves them. */
export const ProfileMacrosSection = () => {
  const navigate = useNavigate()
  const { profileId } = useParams()
  const isPreview = useEditProfileStore((state) => state.isPreview)

  const save = async () => {
    const result = await useEditProfileStore.getState().saveChanges()
    const { id, hasChanges } = useEditProfileStore.getState()
    if (isSaved(result) && id && id !== profileId && !hasChanges)
      void navigate(editorRoute(id), { replace: true })
  }
  return (
    <>
      <MacroEditor disabled={isPreview} />
      <DeprecatedHotkeyDialog />
      <UnsavedProfileDialog />
      <SaveFooter onSave={save} />
    </>
  )
}
