import { useTranslation } from 'react-i18next'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { describeKeyboardTrouble } from '../keyboard/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** There while commands can't press keys. */
export const KeyboardErrorBadge = () => {
  const { t } = useTranslation()
  const isKeyboardError = useDesktopPanelStore((state) => state.isKeyboardError)
  const reason = useDesktopPanelStore((state) => state.keyboardErrorReason) ?? 'worker'
  if (!isKeyboardError) return null
  const { title, help } = describeKeyboardTrouble({ reason, isRecovering: false })
  return (
    <TinyIconButton
      icon="warningTriangle"
      variant="diminished_error"
      label={t('common:error')}
      tooltip={`${title} ${help}`}
    />
  )
}
