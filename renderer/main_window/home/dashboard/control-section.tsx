import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { FeatureCard } from '#renderer/design-system/cards'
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

const Cards = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(200px, 100%), 1fr));
  gap: 0.5rem;
`

/** What people do with their computer through the panel, here or on another device. */
export const ControlSection = () => {
  const { t } = useTranslation()
  const { color } = useTheme()
  return (
    <Block as="section" aria-label={t('common:workspace.control.title')} $accent={color.control}>
      <TinySection
        as="h2"
        title={t('common:workspace.control.title')}
        description={t('common:workspace.control.description')}
        prefixElement={
          <Disc>
            <Icon name="command" size={1.25} />
          </Disc>
        }
      />
      <Cards>
        {controlCards.map((card, index) => (
          <LaunchCard key={card.id} card={card} isLead={index === 0} onLaunch={launchPanel} />
        ))}
      </Cards>
    </Block>
  )
}
