import { memo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { CircularProgress } from '#renderer/design-system/kit'
import { toolFacts } from '#shared/workflow'
import {
  getVisibleStepArgEntries,
  type ShownStep,
  stepSubtitle,
  stepUsedBrowser,
} from '../../run-data/index.ts'
import { useWorkflowStore } from '../../store/index.ts'
import { StepDetails } from './step-details.tsx'
import { WorkflowStepFrame } from './step-frame.tsx'
import { chunkProgress, toolTitle } from './tool-texts.ts'

/** Stands before the title of a step that wasn't done: its colour alone would have many believe that it was. */
const prefixes: Partial<Record<ShownStep['status'], string>> = {
  failed: 'common:smartTasks.aiWorkflows.steps.error',
  declined: 'common:smartTasks.aiWorkflows.steps.declined',
}

const colors = {
  running: 'automate',
  success: 'automate',
  failed: 'error',
  declined: 'textBodyLight',
} as const

const Marker = styled(Icon)<{ $status: ShownStep['status'] }>`
  color: ${({ theme, $status }) => theme.color[colors[$status]]};
`

const Turning = styled(CircularProgress)`
  flex-shrink: 0;
  width: 1rem;
  height: 1rem;
`

const hasDetails = (step: ShownStep): boolean =>
  Boolean(
    step.blockStatus ||
      step.producedContent?.trim() ||
      step.resultSummary?.trim() ||
      step.contentRefs?.length ||
      step.producedFilePath ||
      stepUsedBrowser(step) ||
      getVisibleStepArgEntries(step).length,
  )

interface WorkflowStepTraceItemProps {
  step: ShownStep
  isNewKind: boolean
}

/** One step of the assistant. */
export const WorkflowStepTraceItem = memo(({ step, isNewKind }: WorkflowStepTraceItemProps) => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const isRunning = step.status === 'running'
  const progress = useWorkflowStore(({ status }) => (isRunning ? chunkProgress(t, status) : ''))
  const prefix = prefixes[step.status]
  return (
    <WorkflowStepFrame
      marker={isRunning ? <Turning /> : <Marker name={toolFacts(step.toolName).icon} $status={step.status} />}
      title={(prefix ? `${t(prefix)}: ` : '') + toolTitle(t, step) + progress}
      subtitle={stepSubtitle(step)}
      isNewKind={isNewKind || isRunning || prefix !== undefined}
      expandable={hasDetails(step)}
      expanded={isOpen}
      onToggle={() => setIsOpen(!isOpen)}
    >
      <StepDetails step={step} />
    </WorkflowStepFrame>
  )
})
