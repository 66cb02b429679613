import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ActionListCard } from '#renderer/design-system/lists'
import { TinyButton } from '#renderer/design-system/tiny'
import { WorkflowRunHeader, type WorkflowRunInfo } from '../status/run-header.tsx'
import { countSteps, type StepNode } from './nodes.ts'
import { StepList } from './step-list.tsx'
import { stepsSummary } from './tool-texts.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  align-self: flex-start;
  width: 90%;
`

const Card = styled(ActionListCard)`
  align-self: flex-start;
  width: 90%;

  & > [aria-expanded='true'] {
    border-bottom: 1px solid ${({ theme }) => theme.color.border};
  }
`

const PastCard = styled(ActionListCard)`
  width: 100%;
`

const Toggle = styled(TinyButton)`
  && {
    min-height: 2.5rem;
    margin-inline-start: -0.4rem;
  }
`

const icons = { done: 'listChecks', failed: 'warning', declined: 'cancel' } as const

interface WorkflowStepsSummaryProps {
  nodes: readonly StepNode[]
  /** Figures of the run that goes on now. */
  live?: WorkflowRunInfo
  /** So many steps are seen at once. */
  rows?: number
}

/** One line for all that the assistant did; a press shows the steps. */
export const WorkflowStepsSummary = ({ nodes, live, rows }: WorkflowStepsSummaryProps) => {
  const { t } = useTranslation()
  const id = useId()
  const [isWanted, setIsOpen] = useState(false)
  const isOpen = isWanted && nodes.length > 0
  const caret = isOpen ? 'collapseArrow' : 'expandArrow'
  const toggle = {
    'aria-expanded': nodes.length > 0 ? isOpen : undefined,
    'aria-controls': isOpen ? id : undefined,
    onClick: () => setIsOpen(!isOpen),
  }
  const list = isOpen && <StepList id={id} nodes={nodes} rows={rows} />
  if (live)
    return (
      <Card>
        <WorkflowRunHeader
          {...toggle}
          nodes={nodes}
          run={live}
          caret={nodes.length > 0 ? caret : undefined}
          disabled={nodes.length === 0}
        />
        {list}
      </Card>
    )
  if (nodes.length === 0) return null
  return (
    <Column>
      <Toggle
        {...toggle}
        icon={icons[countSteps(nodes).outcome]}
        endIcon={caret}
        variant="diminished"
        title={stepsSummary(t, nodes)}
      />
      {list && <PastCard>{list}</PastCard>}
    </Column>
  )
}
