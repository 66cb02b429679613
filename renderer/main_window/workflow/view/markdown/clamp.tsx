import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'

/** What overflows by less isn't worth a button. */
const SLACK_PX = 4

interface TextClamp {
  ref: RefObject<HTMLDivElement | null>
  showAll: boolean
  toggle(): void
  overflows: boolean
  /** Only the beginning is shown. */
  capped: boolean
  /** There is more below. */
  faded: boolean
}

/** Finds out whether a box holds more than it shows. Its only child has to grow with the content. */
export const useTextClamp = (enabled: boolean): TextClamp => {
  const ref = useRef<HTMLDivElement>(null)
  const [showAll, setShowAll] = useState(false)
  const [overflows, setOverflows] = useState(false)
  useLayoutEffect(() => {
    const box = ref.current
    if (!enabled || showAll || !box) return
    const measure = () => setOverflows(box.scrollHeight - box.clientHeight > SLACK_PX)
    measure()
    const observer = new ResizeObserver(measure)
    for (const changing of [box, ...box.children]) observer.observe(changing)
    return () => observer.disconnect()
  }, [enabled, showAll])
  const capped = enabled && !showAll
  return {
    ref,
    showAll,
    toggle: () => setShowAll(!showAll),
    overflows,
    capped,
    faded: capped && overflows,
  }
}

const Box = styled.div<{ $maxHeight: number | undefined; $isFaded: boolean }>`
  min-width: 0;
  ${({ $maxHeight }) =>
    $maxHeight !== undefined &&
    css`
      max-height: ${$maxHeight / 16}rem;
      overflow: hidden;
    `}
  ${({ $isFaded }) => $isFaded && 'mask-image: linear-gradient(#000 55%, transparent);'}
`

const Toggle = styled.button<{ $ink: string | undefined }>`
  display: block;
  min-height: 2.5rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.micro};
  background: none;
  color: ${({ theme, $ink }) => $ink ?? theme.color.textBody};
  font: inherit;
  font-size: 0.8125rem;
  text-decoration: underline;
  text-underline-offset: 0.15rem;
  cursor: pointer;

  &&:focus-visible {
    outline: 2px solid currentcolor;
    outline-offset: 2px;
  }
`

interface CollapsibleBoxProps {
  /** Given a function, they are told whether only their beginning is shown. */
  children: ReactNode | ((isCapped: boolean) => ReactNode)
  /** In pixels of the usual scale. */
  collapsedMaxHeight?: number
  truncate?: boolean
  toggleColor?: string
  className?: string
}

/** Shows the beginning of something long, and the rest to those who want it. */
export const CollapsibleBox = ({
  children,
  collapsedMaxHeight = 140,
  truncate = true,
  toggleColor,
  className,
}: CollapsibleBoxProps) => {
  const { t } = useTranslation()
  const { ref, showAll, toggle, overflows, capped, faded } = useTextClamp(truncate)
  return (
    <div className={className}>
      <Box ref={ref} $maxHeight={capped ? collapsedMaxHeight : undefined} $isFaded={faded}>
        <div>{typeof children === 'function' ? children(capped) : children}</div>
      </Box>
      {truncate && overflows && (
        <Toggle type="button" $ink={toggleColor} aria-expanded={showAll} onClick={toggle}>
          {t(`common:smartTasks.aiWorkflows.steps.${showAll ? 'showLess' : 'showMore'}`)}
        </Toggle>
      )}
    </div>
  )
}
