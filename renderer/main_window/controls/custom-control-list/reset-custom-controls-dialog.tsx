import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useCurrentUserStore } from '#renderer/session'
import { getLocaleTranslationKey } from '#shared/localization'

/** Offers people who have changed the language that they speak to have their controls in it too. */
export const ResetCustomControlsDialog = () => {
  const { t } = useTranslation()
  const preferences = useCurrentUserStore((state) => state.userLocalePreferences)
  const locale = useGlobalCustomControlsStore((state) => state.customControlsLocale)
  const [isOpen, setIsOpen] = useState(false)
  const [isResetting, setIsResetting] = useState(false)
  const text = (name: string, values: Record<string, string> = {}) =>
    t(`common:customControls.reset.${name}`, values)
  if (!preferences || (preferences.defaultVoiceLocale === locale && !isResetting)) return null

  const reset = async () => {
    setIsResetting(true)
    try {
      await useGlobalCustomControlsStore.getState().resetCustomControls(preferences)
    } catch (error) {
      console.error('Error resetting custom controls', error)
      useAlertsStore.getState().showError(text('error'))
    }
    setIsResetting(false)
    setIsOpen(false)
  }
  return (
    <>
      <Button $color="secondary" startIcon="sync" onClick={() => setIsOpen(true)}>
        {text('title')}
      </Button>
      <ConfirmDialog
        open={isOpen}
        title={text('title')}
        description={text('description', {
          language: t(getLocaleTranslationKey(preferences.defaultVoiceLocale)),
        })}
        confirmButtonText={text('confirm')}
        disabled={isResetting}
        onConfirm={() => void reset()}
        cancelButtonText={t('common:cancel')}
        onCancel={() => setIsOpen(false)}
        onClose={() => setIsOpen(false)}
      />
    </>
  )
}
