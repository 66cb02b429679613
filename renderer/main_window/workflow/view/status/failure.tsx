import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import type { WorkflowStatusUpdate } from '#shared/workflow'

interface WorkflowFailureState {
  readonly messageKey: string
  /** Another try may work. */
  readonly shouldRetry: boolean
}

const failure = (name: string, shouldRetry = true): WorkflowFailureState => ({
  messageKey: `common:smartTasks.aiWorkflows.${name}`,
  shouldRetry,
})

const unexpected = failure('status.failure.unexpected')

/** Failures with their texts, the best known first: a reason says more than a code. */
const failures: Readonly<Record<string, WorkflowFailureState>> = {
  GPU_DRIVER_CRASH: failure('status.failure.gpuDriverCrash'),
  INSUFFICIENT_MEMORY: failure('unavailable.insufficientRamDescription', false),
  MODEL_LOAD_FAILED: failure('status.failure.modelLoad'),
  PLANNING_TIMEOUT: failure('status.failure.timeout'),
  TOOL_TIMEOUT: failure('status.failure.timeout'),
  EXECUTION_TIMEOUT: failure('status.failure.timeout'),
  CONTEXT_LIMIT_EXCEEDED: failure('status.failure.contextLimit'),
  UNSUPPORTED_DEVICE: failure('status.failure.unsupportedDevice', false),
  UNSUPPORTED_OS_VERSION: failure('status.unsupportedOSVersion', false),
  SERVER_LOST: failure('status.failure.serverLost'),
  CANCELED: failure('status.canceled'),
}

/** Words a failure for people, in place of what the assistant's parts say of it. */
export const getWorkflowFailureState = ({
  errorCode = '',
  errorReason = '',
}: {
  readonly errorCode?: string
  readonly errorReason?: string
}): WorkflowFailureState =>
  [errorReason, errorCode].flatMap((name) => (Object.hasOwn(failures, name) ? failures[name] : [])).at(0) ??
  unexpected

/** Says a failure and what helps in one text. */
export const failureText = (t: TFunction, data: WorkflowStatusUpdate): string =>
  t(getWorkflowFailureState(data).messageKey)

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
