import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useEditProfileStore } from './edit-profile-store.ts'

/** Asks whose work stays when another device saved the profile that is being edited. */
export const NewerVersionDialog = () => {
  const { t } = useTranslation()
  const isOpen = useEditProfileStore(({ newerVersion }) => newerVersion !== null)
  const { chooseVersion } = useEditProfileStore.getState()
  // Nobody can answer once the editor is gone, and the save would wait for ever.
  useEffect(() => () => chooseVersion(null), [chooseVersion])
  return (
    <ConfirmDialog
      open={isOpen}
      title={t('common:profile.newerVersion.title')}
      description={t('common:profile.newerVersion.description')}
      confirmButtonText={t('common:profile.newerVersion.own')}
      cancelButtonText={t('common:profile.newerVersion.other')}
      onConfirm={() => chooseVersion('own')}
      onCancel={() => chooseVersion('other')}
      onClose={() => chooseVersion(null)}
    />
  )
}
