import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { Switch } from '#renderer/design-system/fields'
import { SettingsRow } from '#renderer/design-system/settings'
import { useCurrentUserStore } from '#renderer/session'

const LABEL_ID = 'emailPreferences-label'

/** Whether news about Norvanta may be sent by e-mail. */
export const EmailPreferencesSetting = () => {
  const { t } = useTranslation()
  const [isOn, setIsOn] = useState(() => useCurrentUserStore.getState().currentUser?.isEmailOptIn ?? false)

  const choose = async (isEmailOptIn: boolean) => {
    const { showError, showSuccess } = useAlertsStore.getState()
    setIsOn(isEmailOptIn)
    try {
      const { resultType, errors } = await useCurrentUserStore
        .getState()
        .updateEmailPreferences({ isEmailOptIn })
      if (resultType === 'Ok') showSuccess(t('common:account.success.email'))
      else showError(errors.flat().join(', ') || t('common:account.error.email'))
    } catch (error) {
      console.error('Failed to update email preferences:', error)
      showError(t('common:account.error.generic'))
    }
  }
  return (
    <SettingsRow title={t('common:account.communication.optIn')} titleId={LABEL_ID}>
      <Switch aria-labelledby={LABEL_ID} checked={isOn} onChange={({ target }) => choose(target.checked)} />
    </SettingsRow>
  )
}
