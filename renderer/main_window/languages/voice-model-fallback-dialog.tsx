import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { BodySmall } from '#renderer/design-system/type'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { DefaultVoiceLocale } from '#shared/localization'
import { useLocaleDisplayName } from './use-locale-display-name.ts'

interface VoiceModelFallbackDialogProps {
  /** "content" is only the text and its button, for another view. */
  variant: 'dialog' | 'content'
  /** Without it the dialog shows itself when there is something to tell. */
  open?: boolean
  onConfirm(): void
}

/** Tells that the user's language isn't understood for the time being. */
export const VoiceModelFallbackDialog = ({ variant, open, onConfirm }: VoiceModelFallbackDialogProps) => {
  const { t } = useTranslation()
  const nameOf = useLocaleDisplayName()
  const isSignedIn = useAuthStore((state) => state.isAuthenticated)
  const isDue = useCurrentUserStore((state) => state.showUserFallbackDialog && !state.isLoading)
  const locale = useCurrentUserStore((state) => state.userLocalePreferences?.defaultVoiceLocale)

  const language = nameOf(locale ?? DefaultVoiceLocale)
  const description = t('common:voice.load.fail.description', { language })
  if (variant === 'dialog')
    return (
      <ConfirmDialog
        open={open ?? (isSignedIn && isDue)}
        title={t('common:voice.load.fail.title', { language })}
        description={description}
        confirmButtonText={t('common:continue')}
        onConfirm={onConfirm}
        onClose={onConfirm}
      />
    )
  return (
    <>
      <BodySmall>{description}</BodySmall>
      <Button $size="small" onClick={onConfirm}>
        {t('common:continue')}
      </Button>
    </>
  )
}
