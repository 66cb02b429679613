import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { profileListRoute, useEditProfileStore } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import type { OptionDialogProps } from './copy-profile-dialog.tsx'

export const DeleteProfileDialog = ({ isOpen, onClose }: OptionDialogProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()

  const remove = async () => {
    const { id, setHasChanges } = useEditProfileStore.getState()
    if (!id || (await useProfilesStore.getState().deleteProfile(id)).resultType !== 'Ok') return
    // Nobody wants to save what they have just deleted, and the page asks until it is drawn without changes.
    flushSync(() => setHasChanges(false))
    await navigate(profileListRoute(), { replace: true })
  }
  return (
    <ConfirmDialog
      open={isOpen}
      title={t('common:profileOptions.delete.title')}
      description={t('common:profileOptions.delete.description')}
      isDestructive
      confirmButtonText={t('common:profileOptions.delete.confirm')}
      cancelButtonText={t('common:cancel')}
      onConfirm={remove}
      onCancel={onClose}
      onClose={onClose}
    />
  )
}
