import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { DetailsSection } from '#renderer/design-system/dialogs'

const tips = ['description', 'focused', 'examples', 'keywords', 'activation', 'trust'] as const

const List = styled.ul`
  margin: 0;
  padding-inline-start: 1.125rem;
  font-size: 0.8125rem;
  line-height: 1.5;

  li + li {
    margin-top: 0.375rem;
  }
`

export const SkillBestPracticesTips = () => {
  const { t } = useTranslation()
  return (
    <DetailsSection icon="idea" title={t('common:skills.bestPractices.title')}>
      <List>
        {tips.map((tip) => (
          <li key={tip}>{t(`common:skills.bestPractices.${tip}`)}</li>
        ))}
      </List>
    </DetailsSection>
  )
}
