import { type ReactNode, useEffect, useId, useRef } from 'react'
import { css, styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { MixinTruncate, VisuallyHidden } from '#renderer/design-system/type'
import { borderRadius } from '#shared/theme'

const Entry = styled.div<{ $isNewKind: boolean }>`
  /* Hundreds of them cost no more than those that are seen. */
  content-visibility: auto;
  contain-intrinsic-height: auto 2.5rem;
  ${({ $isNewKind, theme }) =>
    $isNewKind &&
    css`
      &:not(:first-child) {
        border-top: 1px solid ${theme.color.border};
      }
    `}
`

const Header = styled.button`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  width: 100%;
  min-height: 2.5rem;
  padding: 0.25rem 0.75rem;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.8125rem;
  text-align: start;
  cursor: pointer;

  &:hover:enabled {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:disabled {
    cursor: default;
  }

  &&:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -3px;
    border-radius: ${borderRadius.card};
  }
`

const Texts = styled.span`
  display: flex;
  flex: 1;
  gap: 0.5rem;
  min-width: 0;
`

export const StepTitle = styled.span`
  font-weight: 600;
`

export const StepSubtitle = styled.span`
  color: ${({ theme }) => theme.color.textBody};
`

const RowTitle = styled(StepTitle)`
  min-width: 0;
  ${MixinTruncate}
`

/** Gives way first, but never whole. */
const RowSubtitle = styled(StepSubtitle)`
  flex-shrink: 99;
  min-width: 30%;
  ${MixinTruncate}
`

const Caret = styled(Icon)`
  color: ${({ theme }) => theme.color.textBodyLight};
`

const Details = styled.div`
  display: flex;
  flex-direction: column;
  align-items: stretch;
  gap: 0.625rem;
  margin: 0.25rem 0.75rem 0.875rem 2.375rem;
  font-size: 0.8125rem;
  line-height: 1.5;
`

interface WorkflowStepFrameProps {
  marker: ReactNode
  title: string
  subtitle?: string
  /** The entry before is of another kind. What several have in common is drawn only once. */
  isNewKind: boolean
  expandable: boolean
  expanded: boolean
  onToggle(): void
  /** What a press shows. */
  children: ReactNode
}

/** One entry in a list of steps. */
export const WorkflowStepFrame = ({
  marker,
  title,
  subtitle,
  isNewKind,
  expandable,
  expanded,
  onToggle,
  children,
}: WorkflowStepFrameProps) => {
  const id = useId()
  const isOpen = expandable && expanded
  const entry = useRef<HTMLDivElement>(null)
  // The list is as low as a few rows: what was opened at its end would be below it.
  useEffect(() => {
    if (isOpen) entry.current?.scrollIntoView({ block: 'nearest' })
  }, [isOpen])
  return (
    <Entry ref={entry} role="listitem" $isNewKind={isNewKind}>
      <Header
        type="button"
        disabled={!expandable}
        aria-expanded={expandable ? isOpen : undefined}
        aria-controls={isOpen ? id : undefined}
        onClick={onToggle}
      >
        {marker}
        <Texts>
          {isNewKind || isOpen || !subtitle ? (
            <RowTitle>{title}</RowTitle>
          ) : (
            <VisuallyHidden>{title}</VisuallyHidden>
          )}
          {subtitle && <RowSubtitle>{subtitle}</RowSubtitle>}
        </Texts>
        {expandable && <Caret name={isOpen ? 'collapseArrow' : 'forward'} sizeInPx={14} />}
      </Header>
      {isOpen && <Details id={id}>{children}</Details>}
    </Entry>
  )
}
