import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { CircularProgress } from '../kit/index.ts'
import { MixinTruncate, VisuallyHidden } from '../type/index.ts'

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

const Entry = styled.div<{ $isNewKind: boolean }>`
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

const Marker = styled(Icon)<{ $failed: boolean }>`
  color: ${({ theme, $failed }) => theme.color[$failed ? 'error' : 'automate']};
`

const Turning = styled(CircularProgress)`
  flex-shrink: 0;
  width: 1rem;
  height: 1rem;
`

const Texts = styled.span`
  display: flex;
  flex: 1;
  gap: 0.5rem;
  min-width: 0;
`

const Title = styled.span`
  flex-shrink: 0;
  max-width: 60%;
  font-weight: 600;
  ${MixinTruncate}
`

const Subtitle = styled.span`
  min-width: 0;
  color: ${({ theme }) => theme.color.textBody};
  ${MixinTruncate}
`

const Caret = styled(Icon)`
  color: ${({ theme }) => theme.color.textBodyLight};
`

const Details = styled.div`
  margin: 0 0.75rem 0.875rem 2.375rem;
  font-size: 0.8125rem;
  line-height: 1.5;
`

export interface Step {
  id: string
  /** What kind of step it is. Among several of one kind it is drawn only once. */
  title: string
  /** What it is done with. */
  subtitle?: string
  icon: IconName
  status: 'running' | 'success' | 'failed'
  /** What a press shows. */
  details?: ReactNode
}

const StepEntry = ({ step, isNewKind }: { step: Step; isNewKind: boolean }) => {
  const { title, subtitle, icon, status, details } = step
  const detailsId = useId()
  const [isWanted, setIsWanted] = useState<boolean>()
  // What went wrong is shown without being asked for.
  const isOpen = Boolean(details) && (isWanted ?? status === 'failed')
  const hasTitle = isNewKind || isOpen || status === 'running'
  return (
    <Entry $isNewKind={isNewKind}>
      <Header
        type="button"
        disabled={!details}
        aria-expanded={details ? isOpen : undefined}
        aria-controls={isOpen ? detailsId : undefined}
        onClick={() => setIsWanted(!isOpen)}
      >
        {status === 'running' ? <Turning /> : <Marker name={icon} $failed={status === 'failed'} />}
        <Texts>
          {hasTitle ? <Title>{title}</Title> : <VisuallyHidden>{title}</VisuallyHidden>}
          {subtitle && <Subtitle>{subtitle}</Subtitle>}
        </Texts>
        {details && <Caret name={isOpen ? 'collapseArrow' : 'forward'} sizeInPx={14} />}
      </Header>
      {isOpen && <Details id={detailsId}>{details}</Details>}
    </Entry>
  )
}

/** So near to its end a list counts as standing there. */
const SLACK_PX = 8

/** The steps of a run, one short row each. It stays with the newest one, until somebody scrolls back. */
export const StepList = ({ steps, rows = 9 }: { steps: readonly Step[]; rows?: number }) => {
  const scroller = useRef<HTMLDivElement>(null)
  const isAtEnd = useRef(true)
  const [isScrolled, setIsScrolled] = useState(false)
  const newest = steps.at(-1)?.id

  useEffect(() => {
    const { current } = scroller
    if (newest !== undefined && isAtEnd.current && current) current.scrollTop = current.scrollHeight
  }, [newest])

  return (
    <Scroller
      ref={scroller}
      $rows={rows}
      data-scrolled={isScrolled || undefined}
      onScroll={({ currentTarget }) => {
        const { scrollTop, clientHeight, scrollHeight } = currentTarget
        isAtEnd.current = scrollTop + clientHeight >= scrollHeight - SLACK_PX
        setIsScrolled(scrollTop > 0)
      }}
    >
      {steps.map((step, index) => (
        <StepEntry key={step.id} step={step} isNewKind={steps[index - 1]?.title !== step.title} />
      ))}
    </Scroller>
  )
}
