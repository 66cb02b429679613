import { UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { SaveFooter } from '../frame/save-footer.tsx'
import { useSaveProfile } from '../frame/use-save-profile.ts'
import { DeprecatedHotkeyDialog } from './deprecated-hotkey-dialog.tsx'
import { MacroEditor } from './macro-editor.tsx'

/** The controls of a profile, and what saves them. */
export const ProfileMacrosSection = () => {
  const isPreview = useEditProfileStore((state) => state.isPreview)
  return (
    <>
      <MacroEditor disabled={isPreview} />
      <DeprecatedHotkeyDialog />
      <UnsavedProfileDialog />
      <SaveFooter onSave={useSaveProfile()} />
    </>
  )
}
