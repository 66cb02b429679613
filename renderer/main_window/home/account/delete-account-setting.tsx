import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { SettingsButtonContainer, SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { useCurrentUserStore, useSignout } from '#renderer/session'

/** Deletes the account for good, after a question. */
export const DeleteAccountSetting = () => {
  const { t } = useTranslation()
  const { clearAndReload } = useSignout()
  const [isAsking, setIsAsking] = useState(false)
  const close = () => setIsAsking(false)
  const remove = async () => {
    const { resultType } = await useCurrentUserStore.getState().deleteCurrentUser()
    if (resultType === 'Ok') clearAndReload()
  }
  return (
    <SettingsGroup>
      <SettingsRow title={t('common:account.delete.title')}>
        <SettingsButtonContainer>
          <Button
            $color="danger"
            $size="small"
            startIcon="delete"
            iconSize={1}
            onClick={() => setIsAsking(true)}
          >
            {t('common:delete')}
          </Button>
        </SettingsButtonContainer>
      </SettingsRow>
      <ConfirmDialog
        open={isAsking}
        title={t('common:account.delete.title')}
        description={t('common:account.delete.description')}
        isDestructive
        confirmButtonText={t('common:account.delete.confirm')}
        cancelButtonText={t('common:cancel')}
        onConfirm={remove}
        onCancel={close}
        onClose={close}
      />
    </SettingsGroup>
  )
}
