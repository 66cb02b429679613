import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { CardGrid } from '#renderer/design-system/cards'
import { controlCards } from './control-cards.ts'
import { LaunchCard } from './launch-card.tsx'
import { launchPanel } from './launch-panel.ts'
import { LaunchSection } from './launch-section.tsx'

/** From two columns on the first card takes two, so that five cards leave no hole in two or three columns. */
const Cards = styled.div`
  container-type: inline-size;

  & button {
    min-height: 6rem;
    padding-inline: 1rem;
  }

  @container (min-width: 408px) {
    & > div > :first-child {
      grid-column: span 2;
    }

    & > div > :only-child {
      grid-column: 1 / -1;
    }
  }
`

/** What people do with their computer through the panel, here or on another device. */
export const ControlSection = () => {
  const { t } = useTranslation()
  const { control } = useTheme().color
  return (
    <LaunchSection
      title={t('common:workspace.control.title')}
      description={t('common:workspace.control.description')}
      icon="command"
      accent={control}
    >
      <Cards>
        <CardGrid $minWidth="200px">
          {controlCards.map((card, index) => (
            <LaunchCard
              key={card.id}
              card={card}
              accent={control}
              isLead={index === 0}
              onLaunch={launchPanel}
            />
          ))}
        </CardGrid>
      </Cards>
    </LaunchSection>
  )
}
