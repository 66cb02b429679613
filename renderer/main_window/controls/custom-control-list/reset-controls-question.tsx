import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useCurrentUserStore } from '#renderer/session'
import { getLocaleTranslationKey } from '#shared/localization'

interface ResetControlsQuestionProps {
  open: boolean
  onClose(): void
}

/** Asks whether the controls should take on the language that the person speaks, and sees to it. */
export const ResetControlsQuestion = ({ open, onClose }: ResetControlsQuestionProps) => {
  const { t } = useTranslation()
  const preferences = useCurrentUserStore((state) => state.userLocalePreferences)
  const [isResetting, setIsResetting] = useState(false)
  if (!preferences) return null
  const text = (name: string, values: Record<string, string> = {}) =>
    t(`common:customControls.reset.${name}`, values)

  const reset = async () => {
    setIsResetting(true)
    try {
      await useGlobalCustomControlsStore.getState().resetCustomControls(preferences)
    } catch (error) {
      console.error('Error resetting custom controls', error)
      useAlertsStore.getState().showError(text('error'))
    }
    setIsResetting(false)
    onClose()
  }
  return (
    <ConfirmDialog
      open={open}
      title={text('title')}
      description={text('description', {
        language: t(getLocaleTranslationKey(preferences.defaultVoiceLocale)),
      })}
      confirmButtonText={text('confirm')}
      disabled={isResetting}
      onConfirm={() => void reset()}
      cancelButtonText={t('common:cancel')}
      onCancel={onClose}
      onClose={onClose}
    />
  )
}
