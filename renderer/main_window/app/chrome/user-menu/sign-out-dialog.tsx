import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { hasUnsavedWork } from '#renderer/design-system/hooks'

export const SignOutDialog = ({ onConfirm, onClose }: { onConfirm(): void; onClose(): void }) => {
  const { t } = useTranslation()
  const [title, description] = hasUnsavedWork()
    ? ['unsaved.title', 'account.signout.question']
    : ['account.signout.question', 'account.signout.description']
  return (
    <ConfirmDialog
      open
      title={t(`common:${title}`)}
      description={t(`common:${description}`)}
      confirmButtonText={t('common:account.signout.confirm')}
      onConfirm={onConfirm}
      onCancel={onClose}
      onClose={onClose}
    />
  )
}
