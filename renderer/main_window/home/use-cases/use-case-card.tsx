import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { startHelpTour } from '#renderer/help'
import { borderRadius } from '#shared/theme'
import { type Ability, abilityIcons, type UseCase } from './use-cases.ts'

const Card = styled.article`
  display: flex;
  flex-direction: column;
  gap: 0.625rem;
  padding-bottom: 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  overflow: hidden;

  & > :not(:first-child) {
    margin-inline: 1rem;
  }

  h2 {
    margin-block: 0;
    font-size: 1rem;
    font-weight: 600;
    line-height: 1.35;
    overflow-wrap: anywhere;
    hyphens: auto;
    text-wrap: balance;
  }

  p {
    margin-block: 0;
    color: ${({ theme }) => theme.color.textBody};
    font-size: 0.8125rem;
    text-wrap: pretty;
  }
`

const Drawing = styled.div<{ $tone: Ability }>`
  display: flex;
  align-items: center;
  justify-content: center;
  gap: 1rem;
  height: 8.5rem;
  background: color-mix(in srgb, ${({ theme, $tone }) => theme.color[$tone]} 14%, ${({ theme }) => theme.color.card});
  color: ${({ theme, $tone }) => theme.color[$tone]};
`

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
`

const AbilityLabel = styled.span<{ $tone: Ability }>`
  display: inline-flex;
  align-items: center;
  gap: 0.25rem;
  color: ${({ theme, $tone }) => theme.color[$tone]};
  font-size: 0.6875rem;
  font-weight: 700;
  letter-spacing: 0.06em;
  text-transform: uppercase;
`

const Apps = styled(Line)`
  gap: 0.25rem;
  font-size: 0.8125rem;
`

const App = styled.span`
  padding: 0.125rem 0.5rem;
  border-radius: ${borderRadius.sm};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  font-size: 0.75rem;
`

const Try = styled(EasyButton)`
  align-self: flex-start;
  margin-top: auto;
`

interface UseCaseCardProps {
  usecase: UseCase
  /** "minimal" leaves out the programs, for pages that lead on to something else. */
  variant?: 'card' | 'minimal'
  /** Begins the tour in which people try it. */
  onTry?(tourKey: string): void
}

/** An example with what it takes, and the tour in which people try it. */
export const UseCaseCard = ({ usecase, variant = 'card', onTry = startHelpTour }: UseCaseCardProps) => {
  const { t } = useTranslation()
  const titleId = useId()
  const { title, description, abilities, apps, icons, tourKey } = usecase
  const isWhole = variant === 'card'
  return (
    <Card aria-labelledby={titleId}>
      <Drawing $tone={abilities[0]} aria-hidden="true">
        <Icon name={icons[0]} size={3} />
        <Icon name="forward" size={1.25} />
        <Icon name={icons[1]} size={3} />
      </Drawing>
      <Line>
        {abilities.map((ability) => (
          <AbilityLabel key={ability} $tone={ability}>
            <Icon name={abilityIcons[ability]} size={1} />
            {t(`common:workspace.${ability}.title`)}
          </AbilityLabel>
        ))}
      </Line>
      <h2 id={titleId}>{t(title)}</h2>
      <p>{t(description)}</p>
      {isWhole && apps.length > 0 && (
        <Apps>
          {t('usecases:actions.apps')}
          {[...apps, t('usecases:apps.andMore')].map((app) => (
            <App key={app}>{app}</App>
          ))}
        </Apps>
      )}
      {tourKey && (
        <Try startIcon="lightning" aria-describedby={titleId} onClick={() => onTry(tourKey)}>
          {t('usecases:actions.ctaTry')}
        </Try>
      )}
    </Card>
  )
}
