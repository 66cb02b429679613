import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import type { FeatureCardProps } from './catalogue.ts'
import { FeatureCard } from './feature-card.tsx'

/** A feature that leads somewhere. */
export const FeatureExtensionCard = (props: FeatureCardProps) => {
  const { t } = useTranslation()
  const { extension, onSelect } = props
  return (
    <FeatureCard
      {...props}
      actions={
        <EasyButton endIcon="forward" aria-description={t(extension.titleKey)} onClick={onSelect}>
          {t('common:extensions.getStarted')}
        </EasyButton>
      }
    />
  )
}
