import { useTranslation } from 'react-i18next'
import { useCurrentUserStore } from '#renderer/session'
import { useAlertsStore } from './alerts-store.ts'

/** Has a new verification mail sent, and tells how that went. */
export const useResendEmailVerification = () => {
  const { t } = useTranslation()
  const handleResendVerification = async () => {
    const { showSuccess, showError } = useAlertsStore.getState()
    const isSent = await useCurrentUserStore
      .getState()
      .requestEmailVerificationResend()
      .then(
        ({ resultType }) => resultType === 'Ok',
        () => false,
      )
    if (isSent) showSuccess(t('common:account.isEmailVerified.success'))
    else showError(t('common:account.isEmailVerified.error'))
  }
  return { handleResendVerification }
}
