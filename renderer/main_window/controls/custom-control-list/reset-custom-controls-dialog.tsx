import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useGlobalCustomControlsStore, withOwnPhrases } from '#renderer/controls/custom-controls'
import { Button } from '#renderer/design-system/buttons'
import { useCurrentUserStore } from '#renderer/session'
import { ResetControlsQuestion } from './reset-controls-question.tsx'

/**
 * Offers people who have changed the language that they speak to have their controls in it, too. Those of Norvanta follow
 * by themselves, so this is about phrases of their own.
 */
export const ResetCustomControlsDialog = () => {
  const { t } = useTranslation()
  const spoken = useCurrentUserStore((state) => state.userLocalePreferences?.defaultVoiceLocale)
  const locale = useGlobalCustomControlsStore((state) => state.ownPhrasesLocale)
  const isNeeded = useGlobalCustomControlsStore(
    (state) => withOwnPhrases(state.availableCustomControls).length > 0,
  )
  const [isOpen, setIsOpen] = useState(false)
  const isOffered = spoken && locale && spoken !== locale && isNeeded
  if (!isOffered && !isOpen) return null
  return (
    <>
      <Button $color="secondary" startIcon="sync" onClick={() => setIsOpen(true)}>
        {t('common:customControls.reset.title')}
      </Button>
      <ResetControlsQuestion open={isOpen} onClose={() => setIsOpen(false)} />
    </>
  )
}
