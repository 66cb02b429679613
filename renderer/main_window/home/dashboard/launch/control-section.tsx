import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { getControlCards } from './control-cards.ts'
import { LaunchCard } from './launch-card.tsx'
import { launchPanel } from './launch-panel.ts'
import { LaunchSection } from './launch-section.tsx'
import { useFirstPhrase } from './use-first-phrase.ts'

/** The first card counts for two, so that five of them fill two, three or six columns without a hole. */
const Cards = styled.div`
  container-type: inline-size;

  & > div {
    display: grid;
    gap: 0.5rem;
  }

  & button {
    min-height: 5rem;
    padding-inline: 1rem;
  }

  @container (min-width: 25rem) {
    & > div {
      grid-template-columns: repeat(2, 1fr);
    }

    & > div > :first-child {
      grid-column: span 2;
    }
  }

  @container (min-width: 38rem) {
    & > div {
      grid-template-columns: repeat(3, 1fr);
    }
  }

  @container (min-width: 76rem) {
    & > div {
      grid-template-columns: repeat(6, 1fr);
    }
  }
`

/** What people do with their computer through the panel, here or on another device. */
export const ControlSection = ({ isRemote }: { isRemote: boolean }) => {
  const { t } = useTranslation()
  const { control } = useTheme().color
  const phrase = useFirstPhrase()
  const example = !isRemote && phrase ? t('common:workspace.control.voice.example', { phrase }) : undefined
  return (
    <LaunchSection
      title={t('common:workspace.control.title')}
      description={t('common:workspace.control.description')}
      icon="command"
      accent={control}
    >
      <Cards>
        <div>
          {getControlCards(isRemote).map((card, index) => (
            <LaunchCard
              key={card.id}
              card={card}
              accent={control}
              isLead={index === 0}
              example={card.id === 'voice' ? example : undefined}
              onLaunch={launchPanel}
            />
          ))}
        </div>
      </Cards>
    </LaunchSection>
  )
}
