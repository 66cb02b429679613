import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { EntryCard, provenanceLabel } from '#renderer/extensions/entries'
import type { FeatureCardProps } from './catalogue.ts'

type FrameProps = FeatureCardProps & Pick<ComponentProps<typeof EntryCard>, 'actions' | 'children'>

/** What the cards of all features show. They open wherever they are pressed. */
export const FeatureCard = ({
  extension: { type, icon, titleKey, descriptionKey },
  onSelect,
  ...rest
}: FrameProps) => {
  const { t } = useTranslation()
  return (
    <EntryCard
      {...rest}
      type={type}
      icon={icon}
      title={t(titleKey)}
      description={t(descriptionKey)}
      descriptionPrefix={provenanceLabel('norvanta', t)}
      onClick={onSelect}
    />
  )
}
