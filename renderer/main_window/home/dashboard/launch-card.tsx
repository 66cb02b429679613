import { useTranslation } from 'react-i18next'
import { LaunchCardBase } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import type { WorkspaceCard } from './workspace-card.ts'

interface LaunchCardProps {
  card: WorkspaceCard
  /** The colour of the section that the card belongs to. */
  accent: string
  /** Filled: the one thing to begin with. */
  isLead?: boolean
  onLaunch(card: WorkspaceCard): void
}

export const LaunchCard = ({ card, accent, isLead, onLaunch }: LaunchCardProps) => {
  const { t } = useTranslation()
  return (
    <LaunchCardBase
      id={`workspace-${card.id}`}
      accent={accent}
      isLead={isLead}
      picture={<Icon name={card.icon} size={1.5} />}
      title={t(card.titleKey)}
      description={card.descriptionKey && t(card.descriptionKey)}
      onClick={() => onLaunch(card)}
    />
  )
}
