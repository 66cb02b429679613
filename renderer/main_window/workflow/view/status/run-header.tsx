import type { TFunction } from 'i18next'
import { type ComponentProps, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon, type IconName } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import type { WorkflowStatusUpdate } from '#shared/workflow'
import { type ShownStep, stepSubtitle } from '../../run-data/index.ts'
import { useWorkflowStatusText } from '../../status-text/index.ts'
import { useWorkflowStore } from '../../store/index.ts'
import { countSteps, type StepNode } from '../steps/nodes.ts'
import { StepSubtitle, StepTitle } from '../steps/step-frame.tsx'
import { chunkProgress, toolTitle, waitingTitle } from '../steps/tool-texts.ts'
import { WorkflowStatusIcon } from './status-icon.tsx'

const Line = styled.button`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  width: 100%;
  min-width: 0;
  min-height: 3.25rem;
  padding: 0.5rem 0.75rem;
  border: 0;
  border-radius: ${borderRadius.choice};
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.875rem;
  line-height: 1.35;
  text-align: start;
  cursor: pointer;

  &:disabled {
    cursor: default;
  }

  &:hover:enabled {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &&:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -3px;
  }

  &[aria-expanded='true'] {
    border-end-start-radius: 0;
    border-end-end-radius: 0;
  }

  & > svg {
    flex-shrink: 0;
  }
`

const Words = styled.span`
  display: flex;
  flex: 1;
  flex-direction: column;
  min-width: 0;
  overflow-wrap: anywhere;
`

const Subject = styled(StepSubtitle)`
  font-size: 0.8125rem;
`

const Time = styled.span`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  font-variant-numeric: tabular-nums;
`

/** Whole seconds since the start, for as long as the run goes on. */
const useElapsedSeconds = (startedAt: number | undefined): number | undefined => {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (startedAt === undefined) return
    const read = () => setNow(Date.now())
    read()
    const timer = setInterval(read, 1000)
    return () => clearInterval(timer)
  }, [startedAt])
  return startedAt === undefined ? undefined : Math.max(0, Math.floor((now - startedAt) / 1000))
}

const elapsedText = (t: TFunction, elapsed: number): string => {
  const values = {
    hours: Math.floor(elapsed / 3600),
    minutes: Math.floor((elapsed % 3600) / 60),
    seconds: elapsed % 60,
  }
  const largest = values.hours > 0 ? 'hours' : values.minutes > 0 ? 'minutes' : 'seconds'
  return t(`common:smartTasks.aiWorkflows.steps.elapsed.${largest}`, values)
}

/** A run, as far as one line tells of it. */
export interface WorkflowRunInfo {
  readonly status: WorkflowStatusUpdate
  /** In milliseconds since 1970. */
  readonly startedAt?: number
  readonly isRunning: boolean
}

/** The signs of a run that is over. Where nothing was allowed, nothing went wrong either. */
const ended = { done: 'completed', failed: 'failed', declined: 'idle' } as const

interface WorkflowRunHeaderProps extends ComponentProps<'button'> {
  nodes: readonly StepNode[]
  run: WorkflowRunInfo
  /** In the place of what goes on. */
  label?: string
  /** How long it took, once it is over. */
  finalSeconds?: number
  caret?: IconName
}

/** Says what happens now, and for how long the run has gone on. */
export const WorkflowRunHeader = ({
  nodes,
  run: { status, startedAt, isRunning },
  label,
  finalSeconds,
  caret,
  ...rest
}: WorkflowRunHeaderProps) => {
  const { t } = useTranslation()
  // Screen readers read the button that has the focus again whenever its words change.
  const [hasFocus, setHasFocus] = useState(false)
  const statusText = useWorkflowStatusText(status, hasFocus)
  const elapsed = useElapsedSeconds(isRunning ? startedAt : undefined) ?? finalSeconds
  const isWaiting = useWorkflowStore((state) => state.pendingToolApproval !== null)
  const node = isRunning
    ? nodes.findLast((one) => one.kind === 'step' && one.step.status === 'running')
    : undefined
  // A step that waits hasn't done anything yet.
  const step = node?.kind === 'step' && !label && !status.waitsFor ? node.step : undefined
  const subtitle = step && stepSubtitle(step)
  const describeStep = (shown: ShownStep) =>
    isWaiting ? waitingTitle(t, shown) : toolTitle(t, shown) + chunkProgress(t, status)
  return (
    <Line type="button" {...rest} onFocus={() => setHasFocus(true)} onBlur={() => setHasFocus(false)}>
      <WorkflowStatusIcon
        status={status.status === 'completed' ? ended[countSteps(nodes).outcome] : status.status}
      />
      <Words>
        <StepTitle>{label ?? (step ? describeStep(step) : statusText)}</StepTitle>
        {subtitle && <Subject>{subtitle}</Subject>}
      </Words>
      {elapsed !== undefined && <Time aria-hidden={isRunning}>{elapsedText(t, elapsed)}</Time>}
      {caret && <Icon name={caret} sizeInPx={14} />}
    </Line>
  )
}
