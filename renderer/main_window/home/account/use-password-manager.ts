import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentUserStore } from '#renderer/session'

/** The three fields of a change of password, and its save. */
export const usePasswordManager = () => {
  const { t } = useTranslation()
  const [oldPassword, setOldPassword] = useState('')
  const [newPassword, setNewPassword] = useState('')
  const [confirmNewPassword, setConfirmNewPassword] = useState('')

  const problem = () => {
    if (!oldPassword) return t('common:account.error.old')
    if (!newPassword) return t('common:account.error.new')
    return newPassword === confirmNewPassword ? null : t('common:account.error.match')
  }

  const handleSavePassword = async () => {
    const { showError, showSuccess } = useAlertsStore.getState()
    const found = problem()
    if (found) return showError(found)
    try {
      const { resultType, errors } = await useCurrentUserStore
        .getState()
        .updatePassword({ oldPassword, newPassword, confirmPassword: confirmNewPassword })
      if (resultType !== 'Ok')
        return showError(errors.length > 0 ? errors.flat().join(', ') : t('common:account.error.password'))
      showSuccess(t('common:account.success.password'))
      setOldPassword('')
      setNewPassword('')
      setConfirmNewPassword('')
    } catch (error) {
      console.error('Failed to update password:', error)
      showError(t('common:account.error.generic'))
    }
  }

  return {
    oldPassword,
    newPassword,
    confirmNewPassword,
    setOldPassword,
    setNewPassword,
    setConfirmNewPassword,
    handleSavePassword,
  }
}
