import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { LaunchCardBase } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import type { WorkspaceCard } from './workspace-card.ts'

interface LaunchCardProps {
  card: WorkspaceCard
  /** The colour of the section that the card belongs to. */
  accent: string
  /** Filled: the one thing to begin with. */
  isLead?: boolean
  /** What people can do once it has been started. */
  example?: string
  onLaunch(card: WorkspaceCard): void
}

/** On a line of its own; screen readers pause before it. */
const Example = styled.span`
  display: block;
`

export const LaunchCard = ({ card, accent, isLead, example, onLaunch }: LaunchCardProps) => {
  const { t } = useTranslation()
  return (
    <LaunchCardBase
      id={`workspace-${card.id}`}
      accent={accent}
      isLead={isLead}
      picture={<Icon name={card.icon} size={isLead ? 2 : 1.5} />}
      title={t(card.titleKey)}
      description={
        card.descriptionKey && (
          <>
            {t(card.descriptionKey)}
            {example && <Example>{example}</Example>}
          </>
        )
      }
      onClick={() => onLaunch(card)}
    />
  )
}
