import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import { getWorkflowFailureState, type WorkflowStatusUpdate } from '#shared/workflow'

const Card = styled.section`
  display: grid;
  grid-template-columns: auto minmax(0, 1fr);
  gap: 0.25rem 0.625rem;
  width: 100%;
  padding: 0.875rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.banner.error.border};
  border-radius: ${borderRadius.choice};
  background: ${({ theme }) => theme.banner.error.background};
  color: ${({ theme }) => theme.banner.error.text};
  font-size: 0.875rem;
  line-height: 1.5;

  & > :not(:first-child) {
    grid-column: 2;
  }

  h3 {
    margin: 0;
    font-size: inherit;
    font-weight: 600;
    line-height: 1.45;
  }

  p {
    margin: 0;
    color: ${({ theme }) => theme.color.text};
  }
`

const Actions = styled.div`
  margin-top: 0.625rem;
`

interface WorkflowFailureViewProps {
  data: WorkflowStatusUpdate
  /** Shown where another try makes sense. */
  retry?: ReactNode
}

/** Why a run failed, and what can be done. */
export const WorkflowFailureView = ({ data, retry }: WorkflowFailureViewProps) => {
  const { t } = useTranslation()
  const { messageKey, shouldRetry } = getWorkflowFailureState(data)
  return (
    <Card role="alert">
      <Icon name="warning" size={1.25} weight="bold" />
      <h3>{t('common:smartTasks.aiWorkflows.status.failed')}</h3>
      <p>{t(messageKey)}</p>
      {shouldRetry && retry && <Actions>{retry}</Actions>}
    </Card>
  )
}
