import { useTranslation } from 'react-i18next'
import { BannerCard } from '#renderer/design-system/notices'
import { useLocaleDisplayName, VoiceModelFallbackDialog } from '#renderer/languages'
import { useCurrentUserStore } from '#renderer/session'
import { DefaultVoiceLocale } from '#shared/localization'
import { WAITS_FOR_ANSWER } from '../../focus/index.ts'

/** There until somebody has read that another language is listened for than theirs. */
export const VoiceModelNotice = () => {
  const { t } = useTranslation()
  const nameOf = useLocaleDisplayName()
  const isDue = useCurrentUserStore((state) => state.showUserFallbackDialog)
  const locale = useCurrentUserStore((state) => state.userLocalePreferences?.defaultVoiceLocale)
  if (!isDue) return null
  return (
    <BannerCard
      {...WAITS_FOR_ANSWER}
      color="warning"
      icon="warningTriangle"
      title={t('common:voice.load.fail.title', { language: nameOf(locale ?? DefaultVoiceLocale) })}
    >
      <VoiceModelFallbackDialog
        variant="content"
        onConfirm={() => useCurrentUserStore.setState({ showUserFallbackDialog: false })}
      />
    </BannerCard>
  )
}
