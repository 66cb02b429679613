import { useTranslation } from 'react-i18next'
import { css, type DefaultTheme, styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { BodyXSmall, TitleXSmall } from '#renderer/design-system/type'
import { borderRadius, transition } from '#shared/theme'
import type { WorkspaceCard } from './workspace-card.ts'

/** In the dark a large bright plane would blind: there the colour only tints it. */
const leadGround = ({ mode, color }: DefaultTheme) =>
  mode === 'dark' ? `color-mix(in srgb, ${color.control} 30%, ${color.card})` : color.control

const Card = styled.button<{ $isLead: boolean }>`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  width: 100%;
  min-height: 6rem;
  padding: 0.5rem 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  overflow: hidden;
  cursor: pointer;

  &:hover {
    border-color: ${({ theme }) => theme.color.control};
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: 2px dashed ${({ theme }) => theme.color.indicator};
    outline-offset: 2px;
  }

  ${({ theme, $isLead }) =>
    $isLead &&
    css`
      border-color: ${theme.color.control};
      background: ${leadGround(theme)};
      color: ${theme.mode === 'dark' ? theme.color.text : theme.color.background};

      &:hover {
        background: color-mix(in srgb, ${leadGround(theme)} 88%, ${theme.color.text});
      }
    `}

  @media (prefers-reduced-motion: no-preference) {
    transition:
      background-color ${transition.default},
      border-color ${transition.default};
  }
`

const Words = styled.span`
  display: flex;
  flex-direction: column;
  min-width: 0;
  overflow-wrap: break-word;
  hyphens: auto;
`

interface LaunchCardProps {
  card: WorkspaceCard
  /** Filled: the one thing to begin with. */
  isLead?: boolean
  onLaunch(card: WorkspaceCard): void
}

export const LaunchCard = ({ card, isLead = false, onLaunch }: LaunchCardProps) => {
  const { t } = useTranslation()
  return (
    <Card type="button" id={`workspace-${card.id}`} $isLead={isLead} onClick={() => onLaunch(card)}>
      <Icon name={card.icon} size={1.5} />
      <Words>
        <TitleXSmall as="span">{t(card.titleKey)}</TitleXSmall>
        {card.descriptionKey && <BodyXSmall as="span">{t(card.descriptionKey)}</BodyXSmall>}
      </Words>
    </Card>
  )
}
