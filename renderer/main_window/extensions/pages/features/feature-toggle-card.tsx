import { useTranslation } from 'react-i18next'
import { Switch } from '#renderer/design-system/fields'
import type { FeatureCardProps } from './catalogue.ts'
import { FeatureCard } from './feature-card.tsx'

interface FeatureToggleCardProps extends FeatureCardProps {
  enabled: boolean
  onToggle(enabled: boolean): void
  /** It can't be switched now. */
  toggleDisabled: boolean
}

/** A feature with its switch. */
export const FeatureToggleCard = ({ enabled, onToggle, toggleDisabled, ...card }: FeatureToggleCardProps) => {
  const { t } = useTranslation()
  return (
    <FeatureCard {...card}>
      <Switch
        aria-description={t(card.extension.titleKey)}
        checked={enabled}
        disabled={toggleDisabled}
        onChange={({ target }) => onToggle(target.checked)}
      >
        {t('common:extensions.enable')}
      </Switch>
    </FeatureCard>
  )
}
