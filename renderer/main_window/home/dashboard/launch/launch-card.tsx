import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { LaunchCardBase } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { RocketIcon } from './rocket-icon.tsx'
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

/** The rocket crosses the words, which make room for it. */
const Card = styled(LaunchCardBase)<{ $isLaunching: boolean }>`
  & > :last-child {
    opacity: ${({ $isLaunching }) => ($isLaunching ? 0 : 1)};

    @media (prefers-reduced-motion: no-preference) {
      transition: opacity 0.18s;
    }
  }
`

/** On a line of its own; screen readers pause before it. */
const Example = styled.span`
  display: block;
`

export const LaunchCard = ({ card, accent, isLead = false, example, onLaunch }: LaunchCardProps) => {
  const { t } = useTranslation()
  const [isPointedAt, setIsPointedAt] = useState(false)
  const [isLaunching, setIsLaunching] = useState(false)
  const hasRocket = card.mode !== 'control'
  const launch = () => {
    // A second press during the flight would open the panel again.
    if (isLaunching) return
    setIsLaunching(hasRocket)
    onLaunch(card)
  }
  return (
    <Card
      id={`workspace-${card.id}`}
      $isLaunching={isLaunching}
      accent={accent}
      isLead={isLead}
      picture={
        hasRocket && (isPointedAt || isLaunching) ? (
          <RocketIcon launching={isLaunching} onLaunchComplete={() => setIsLaunching(false)} />
        ) : (
          <Icon name={card.icon} size={isLead ? 2 : card.descriptionKey ? 1.5 : 1.25} />
        )
      }
      title={t(card.titleKey)}
      description={
        card.descriptionKey && (
          <>
            {t(card.descriptionKey)}
            {example && <Example>{example}</Example>}
          </>
        )
      }
      onPointerOver={() => setIsPointedAt(true)}
      onPointerLeave={() => setIsPointedAt(false)}
      onClick={launch}
    />
  )
}
