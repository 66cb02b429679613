import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'

export const SignOutDialog = ({ onConfirm, onClose }: { onConfirm(): void; onClose(): void }) => {
  const { t } = useTranslation()
  return (
    <ConfirmDialog
      open
      title={t('common:account.signout.question')}
      description={t('common:account.signout.description')}
      confirmButtonText={t('common:account.signout.confirm')}
      onConfirm={onConfirm}
      onCancel={onClose}
      onClose={onClose}
    />
  )
}
