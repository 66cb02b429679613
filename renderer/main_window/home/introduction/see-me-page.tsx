import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { BodyLarge } from '#renderer/design-system/type'
import { startHelpTour } from '#renderer/help'
import { selectInterests, useCurrentUserStore } from '#renderer/session'
import { borderRadius } from '#shared/theme'
import { UseCaseCard } from '../use-cases/use-case-card.tsx'
import { USE_CASES } from '../use-cases/use-cases.ts'
import { InterestTags } from './interest-tags.tsx'
import { IntroductionFrame } from './introduction-frame.tsx'

const SHOWN_EXAMPLES = 2

const Examples = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(18rem, 100%), 1fr));
  gap: 0.75rem;
`

const Ready = styled.section`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.75rem;
  padding: 1.5rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.accentCard};
  text-align: center;

  h2 {
    margin: 0;
    font-size: 1.25rem;
  }
`

/** Examples that fit the person, and the end of the introduction. */
export const SeeMeInActionPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const chosen = useCurrentUserStore(selectInterests)
  // Whoever chose nothing sees what suits most people.
  const wanted = chosen.length > 0 ? chosen : (['everything'] as const)
  const examples = USE_CASES.filter(({ interests }) => interests.some((id) => wanted.includes(id)))
  // A tour shows the buttons of the pages that begin behind the introduction.
  const tryOut = async (tourKey: string) => {
    await navigate('/')
    startHelpTour(tourKey)
  }
  return (
    <IntroductionFrame
      isWide
      title={t('usecases:see-me.title')}
      back={{ to: '/my-capabilities', label: t('usecases:my-capabilities.back') }}
      nextLabel={t('usecases:complete.action')}
      onNext={() => void navigate('/')}
    >
      {chosen.length > 0 && <BodyLarge>{t('usecases:see-me.description')}</BodyLarge>}
      <InterestTags />
      <Examples>
        {examples.slice(0, SHOWN_EXAMPLES).map((usecase) => (
          <UseCaseCard
            key={usecase.title}
            usecase={usecase}
            variant="minimal"
            onTry={(tourKey) => void tryOut(tourKey)}
          />
        ))}
      </Examples>
      <Ready>
        <h2>{t('usecases:complete.title')}</h2>
        {t('usecases:complete.description')}
      </Ready>
    </IntroductionFrame>
  )
}
