import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { findOwnComputer } from '#renderer/controls'
import { Button } from '#renderer/design-system/buttons'
import { BannerCard } from '#renderer/design-system/notices'
import { useIsTextGenerationDisabled } from '#renderer/text-generation'
import { publish } from '#shared/events'

const openSettings = () =>
  publish('navigateTo', {
    path: '/settings',
    params: { selectedDeviceId: findOwnComputer()?.id, scrollToSection: 'device' },
  })

/** In the place of what needs texts, while the person has turned them off. */
export const TextGenerationDisabledNotice = ({ children }: { children: ReactNode }) => {
  const { t } = useTranslation()
  if (!useIsTextGenerationDisabled()) return children
  return (
    <BannerCard
      color="accent"
      icon="settings"
      title={t('common:textGeneration.disabled.title')}
      subtitle={t('common:textGeneration.disabled.description')}
    >
      <Button $size="small" onClick={openSettings}>
        {t('common:settings.title')}
      </Button>
    </BannerCard>
  )
}
