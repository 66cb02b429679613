import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { EntryCard, provenanceLabel } from '#renderer/extensions/entries'
import type { FeatureCardProps } from './catalogue.ts'

/** A feature that leads somewhere. */
export const FeatureExtensionCard = ({
  extension: { type, icon, titleKey, descriptionKey },
  onSelect,
}: FeatureCardProps) => {
  const { t } = useTranslation()
  return (
    <EntryCard
      type={type}
      icon={icon}
      title={t(titleKey)}
      description={t(descriptionKey)}
      descriptionPrefix={provenanceLabel('norvanta', t)}
      onClick={onSelect}
      actions={
        <EasyButton endIcon="forward" aria-description={t(titleKey)} onClick={onSelect}>
          {t('common:extensions.getStarted')}
        </EasyButton>
      }
    />
  )
}
