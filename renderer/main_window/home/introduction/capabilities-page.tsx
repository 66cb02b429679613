import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import { type Ability, abilityIcons } from '../use-cases/use-cases.ts'
import { InterestTags } from './interest-tags.tsx'
import { IntroductionFrame } from './introduction-frame.tsx'

const Pillars = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(15rem, 100%), 1fr));
  gap: 0.75rem;
`

const Pillar = styled.section<{ $tone: Ability }>`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  padding: 1.25rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-top: 4px solid ${({ theme, $tone }) => theme.color[$tone]};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  font-size: 0.9375rem;
  line-height: 1.5;

  & > :first-child {
    color: ${({ theme, $tone }) => theme.color[$tone]};
  }

  h2 {
    margin: 0;
    font-size: 1.25rem;
    font-weight: 700;
  }

  ul {
    display: grid;
    gap: 0.375rem;
    margin: 0.25rem 0 0;
    padding: 0;
    list-style: none;
    font-size: 0.875rem;
  }

  li {
    display: flex;
    align-items: center;
    gap: 0.5rem;
  }
`

const abilities = ['control', 'create', 'automate'] as const

/** The three things that Norvanta does. */
export const CapabilitiesPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <IntroductionFrame
      isWide
      title={t('usecases:my-capabilities.title')}
      back={{ to: '/my-interests', label: t('usecases:interests.back') }}
      nextLabel={t('usecases:my-capabilities.actionTitle')}
      onNext={() => void navigate('/see-me')}
    >
      <InterestTags />
      <Pillars>
        {abilities.map((ability) => (
          <Pillar key={ability} $tone={ability}>
            <Icon name={abilityIcons[ability]} size={2} />
            <h2>{t(`common:workspace.${ability}.title`)}</h2>
            {t(`usecases:${ability}.subtitle`)}
            <ul>
              {['first', 'second', 'third'].map((example) => (
                <li key={example}>
                  <Icon name="check" size={1.125} weight="bold" />
                  {t(`usecases:${ability}.${example}`)}
                </li>
              ))}
            </ul>
          </Pillar>
        ))}
      </Pillars>
    </IntroductionFrame>
  )
}
