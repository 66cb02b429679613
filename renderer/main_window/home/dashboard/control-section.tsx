import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { CardGrid, FeatureCard } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { TinySection } from '#renderer/design-system/tiny'
import { borderRadius } from '#shared/theme'
import { controlCards } from './control-cards.ts'
import { LaunchCard } from './launch-card.tsx'
import { launchPanel } from './launch-panel.ts'

const Block = styled(FeatureCard)`
  max-width: none;
  padding: 1rem;
`

const Header = styled(TinySection)`
  margin: 0 0 0.875rem;
`

const Disc = styled.span`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 2.25rem;
  height: 2.25rem;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.control};
  color: ${({ theme }) => theme.color.background};
`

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
  const { color } = useTheme()
  return (
    <Block as="section" aria-label={t('common:workspace.control.title')} $accent={color.control}>
      <Header
        forwardedAs="h2"
        title={t('common:workspace.control.title')}
        description={t('common:workspace.control.description')}
        prefixElement={
          <Disc>
            <Icon name="command" size={1.25} />
          </Disc>
        }
      />
      <Cards>
        <CardGrid $minWidth="200px">
          {controlCards.map((card, index) => (
            <LaunchCard
              key={card.id}
              card={card}
              accent={color.control}
              isLead={index === 0}
              onLaunch={launchPanel}
            />
          ))}
        </CardGrid>
      </Cards>
    </Block>
  )
}
