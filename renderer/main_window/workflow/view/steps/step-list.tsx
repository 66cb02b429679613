import { memo, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import type { StepNode } from './nodes.ts'
import { WorkflowStepTraceItem } from './step-item.tsx'
import { WorkflowThoughtStep } from './thought.tsx'
import { stepsSummary } from './tool-texts.ts'

/** Scrolls by itself, so that sixty steps never push away what comes after them. */
const Scroller = styled.div<{ $rows: number }>`
  position: relative;
  max-height: ${({ $rows }) => $rows * 2.5}rem;
  overflow: hidden auto;
  overscroll-behavior: contain;
  scrollbar-color: ${({ theme }) => theme.input.border} transparent;

  /* There is more above. */
  &[data-scrolled] {
    mask-image: linear-gradient(transparent, #000 1.25rem);
  }
`

/** So near to its end a list counts as standing there. */
const SLACK_PX = 8

/** So many are looked at together. */
const GROUP = 25

const kindOf = (node: StepNode | undefined): string | undefined =>
  node?.kind === 'step' ? (node.step.toolName ?? node.step.title) : node?.kind

interface StepGroupProps {
  nodes: readonly StepNode[]
  /** Stands before them. */
  previous: StepNode | undefined
}

const isSame = (one: StepNode | undefined, other: StepNode | undefined): boolean =>
  one?.kind === 'step' && other?.kind === 'step' ? one.step === other.step : one === other

const isSameGroup = (before: StepGroupProps, now: StepGroupProps): boolean =>
  kindOf(before.previous) === kindOf(now.previous) &&
  before.nodes.length === now.nodes.length &&
  before.nodes.every((node, index) => isSame(node, now.nodes[index]))

/** Drawn anew only when one of its steps has changed: a long run stays as quick as a short one. */
const StepGroup = memo(
  ({ nodes, previous }: StepGroupProps) =>
    nodes.map((node, index) => {
      const isNewKind = kindOf(node) !== kindOf(index > 0 ? nodes[index - 1] : previous)
      return node.kind === 'step' ? (
        <WorkflowStepTraceItem key={node.key} step={node.step} isNewKind={isNewKind} />
      ) : (
        <WorkflowThoughtStep key={node.key} text={node.text} isNewKind={isNewKind} />
      )
    }),
  isSameGroup,
)

interface StepListProps {
  nodes: readonly StepNode[]
  /** So many are seen at once. */
  rows?: number
  id?: string
}

/** What the assistant did, one short row each. It stays with the newest one, until somebody scrolls back. */
export const StepList = ({ nodes, rows = 9, id }: StepListProps) => {
  const { t } = useTranslation()
  const scroller = useRef<HTMLDivElement>(null)
  const isAtEnd = useRef(true)
  const [isScrolled, setIsScrolled] = useState(false)
  const newest = nodes.at(-1)?.key

  useEffect(() => {
    const { current } = scroller
    if (newest !== undefined && isAtEnd.current && current) current.scrollTop = current.scrollHeight
  }, [newest])

  return (
    <Scroller
      ref={scroller}
      id={id}
      role="list"
      aria-label={stepsSummary(t, nodes)}
      $rows={rows}
      data-scrolled={isScrolled || undefined}
      onScroll={({ currentTarget }) => {
        const { scrollTop, clientHeight, scrollHeight } = currentTarget
        isAtEnd.current = scrollTop + clientHeight >= scrollHeight - SLACK_PX
        setIsScrolled(scrollTop > 0)
      }}
    >
      {Array.from({ length: Math.ceil(nodes.length / GROUP) }, (_, group) => (
        <StepGroup
          // biome-ignore lint/suspicious/noArrayIndexKey: Steps only ever join at the end.
          key={group}
          nodes={nodes.slice(group * GROUP, (group + 1) * GROUP)}
          previous={nodes[group * GROUP - 1]}
        />
      ))}
    </Scroller>
  )
}
