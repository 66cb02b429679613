import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { editorRoute, isSaved, useEditProfileStore } from '#renderer/controls/profile-editor'
import { ConfirmDialog } from '#renderer/design-system/dialogs'

export interface OptionDialogProps {
  isOpen: boolean
  onClose(): void
}

/** Opens a copy of the profile in the editor. The account has it once it is saved. */
export const CopyProfileDialog = ({ isOpen, onClose }: OptionDialogProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const hasChanges = useEditProfileStore((state) => state.hasChanges)

  const copy = async () => {
    onClose()
    const editor = useEditProfileStore.getState()
    // The copy takes the editor: what isn't saved by then would be gone.
    if (hasChanges && !isSaved(await editor.saveChanges())) return
    const { originalProfile, id, name } = useEditProfileStore.getState()
    if (!originalProfile) return
    const copyName = t('common:profile.copy.profileSuffix', { name })
    const clone = editor.getClonedProfile(originalProfile, id, copyName)
    await navigate(editorRoute(null), { replace: true })
    editor.updateProfileState(clone)
    editor.setHasChanges(true)
  }
  return (
    <ConfirmDialog
      open={isOpen}
      title={t('common:profileOptions.copy.title')}
      description={t('common:profileOptions.copy.description')}
      confirmButtonText={t('common:profileOptions.copy.confirm')}
      cancelButtonText={t('common:cancel')}
      onConfirm={() => void copy()}
      onCancel={onClose}
      onClose={onClose}
    >
      {hasChanges && t('common:profileOptions.copy.savesFirst')}
    </ConfirmDialog>
  )
}
