import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MixinTypographyBodyXXSmall } from '#renderer/design-system/type'
import { useWorkflowStore } from '#renderer/workflow/store'
import { WorkflowFeedbackVotes } from './feedback-votes.tsx'

const Caption = styled.p`
  margin: 0.25rem 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  text-align: center;
  ${MixinTypographyBodyXXSmall}
`

/** Under what the assistant made: a reminder to look it over, and the way to say how the last run went. */
export const WorkflowFeedbackRow = () => {
  const { t } = useTranslation()
  const lastRun = useWorkflowStore(({ currentUserInput, status }) => currentUserInput && status.requestId)
  return (
    <div>
      <Caption>{t('common:smartTasks.generatedByAI')}</Caption>
      {lastRun && <WorkflowFeedbackVotes key={lastRun} runId={lastRun} />}
    </div>
  )
}
