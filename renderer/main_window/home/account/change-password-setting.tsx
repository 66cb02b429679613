import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { StyledTextField } from '#renderer/design-system/fields'
import { SettingsButtonContainer, SettingsRow } from '#renderer/design-system/settings'
import { usePasswordManager } from './use-password-manager.ts'

const ChangePasswordDialog = ({ open, onClose }: { open: boolean; onClose(): void }) => {
  const { t } = useTranslation()
  const manager = usePasswordManager()
  const fields = [
    ['old', 'oldPlaceholder', manager.oldPassword, manager.setOldPassword, 'current-password'],
    ['new', 'newPlaceholder', manager.newPassword, manager.setNewPassword, 'new-password'],
    ['confirm', 'newPlaceholder', manager.confirmNewPassword, manager.setConfirmNewPassword, 'new-password'],
  ] as const
  return (
    <ConfirmDialog
      open={open}
      maxWidth="sm"
      fullWidth
      title={t('common:account.password.title')}
      confirmButtonText={t('common:account.password.action')}
      cancelButtonText={t('common:cancel')}
      onConfirm={() => manager.handleSavePassword().then(onClose)}
      onCancel={onClose}
      onClose={onClose}
    >
      {fields.map(([name, placeholder, value, setValue, autoComplete]) => (
        <StyledTextField
          key={name}
          fullWidth
          type="password"
          autoComplete={autoComplete}
          label={t(`common:account.password.${name}`)}
          placeholder={t(`common:account.password.${placeholder}`)}
          value={value}
          onChange={({ target }) => setValue(target.value)}
        />
      ))}
    </ConfirmDialog>
  )
}

export const ChangePasswordSetting = () => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <SettingsRow
      title={t('common:account.password.title')}
      description={t('common:account.password.description')}
    >
      <SettingsButtonContainer>
        <Button
          $color="secondary"
          $size="small"
          startIcon="sync"
          iconSize={1}
          onClick={() => setIsOpen(true)}
        >
          {t('common:update')}
        </Button>
      </SettingsButtonContainer>
      <ChangePasswordDialog open={isOpen} onClose={() => setIsOpen(false)} />
    </SettingsRow>
  )
}
