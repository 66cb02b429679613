import { useTranslation } from 'react-i18next'
import { Switch } from '#renderer/design-system/fields'
import { EntryCard, provenanceLabel } from '#renderer/extensions/entries'
import type { FeatureCardProps } from './catalogue.ts'

interface FeatureToggleCardProps extends FeatureCardProps {
  enabled: boolean
  onToggle(enabled: boolean): void
  /** It can't be switched now. */
  toggleDisabled: boolean
}

/** A feature with its switch. It opens wherever else it is pressed. */
export const FeatureToggleCard = ({
  extension: { type, icon, titleKey, descriptionKey },
  onSelect,
  enabled,
  onToggle,
  toggleDisabled,
}: FeatureToggleCardProps) => {
  const { t } = useTranslation()
  return (
    <EntryCard
      type={type}
      icon={icon}
      title={t(titleKey)}
      description={t(descriptionKey)}
      descriptionPrefix={provenanceLabel('norvanta', t)}
      onClick={onSelect}
    >
      <Switch
        aria-description={t(titleKey)}
        checked={enabled}
        disabled={toggleDisabled}
        onChange={({ target }) => onToggle(target.checked)}
      >
        {t('common:extensions.enable')}
      </Switch>
    </EntryCard>
  )
}
