import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MixinTypographyBodyXXSmall } from '#renderer/design-system/type'

const Caption = styled.p`
  margin: 0.25rem 0 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  text-align: center;
  ${MixinTypographyBodyXXSmall}
`

/** Reminds people, under everything that a model made, to look it over. */
export const WorkflowFeedbackRow = () => {
  const { t } = useTranslation()
  return <Caption>{t('common:smartTasks.generatedByAI')}</Caption>
}
