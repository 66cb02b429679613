import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { Tooltip as Overlay, OverlayArrow, TooltipTriggerStateContext } from 'react-aria-components/Tooltip'
import { styled, useTheme } from 'styled-components'
import { borderRadius, boxShadow } from '#shared/theme'
import { MixinAnimationFadeFast } from '../base/mixins.ts'

export type TooltipPlacement = 'top' | 'bottom' | 'left' | 'right'

/** Takes no part in the layout: what it wraps stands where it would stand alone. */
const Anchor = styled.span`
  display: contents;
`

const Bubble = styled(Overlay)`
  max-width: min(20rem, calc(100vw - 1rem));
  padding: 0.5rem 0.625rem;
  border-radius: ${borderRadius.sm};
  background: ${({ theme }) => theme.component.tooltip.background};
  box-shadow: ${boxShadow.hover};
  color: ${({ theme }) => theme.component.tooltip.text};
  font-family: ${({ theme }) => theme.component.fontFamily};
  font-size: ${({ theme }) => theme.component.tooltip.fontSize};
  font-weight: 400;
  line-height: ${({ theme }) => theme.component.tooltip.lineHeight};
  overflow-wrap: break-word;

  @media (prefers-reduced-motion: no-preference) {
    ${MixinAnimationFadeFast}
  }
`

const Arrow = styled(OverlayArrow)`
  line-height: 0;

  svg {
    width: 0.75rem;
    height: 0.375rem;
    fill: ${({ theme }) => theme.component.tooltip.background};
  }

  &[data-placement='bottom'] svg {
    transform: rotate(180deg);
  }

  &[data-placement='right'] svg {
    transform: translateX(0.1875rem) rotate(90deg);
  }

  &[data-placement='left'] svg {
    transform: translateX(-0.1875rem) rotate(-90deg);
  }
`

/** While one was shown a moment ago, the next is likely wanted too. */
const RECENT_MS = 1000
let lastShownAt = Number.NEGATIVE_INFINITY

const nameOf = (element: Element) => element.getAttribute('aria-label') ?? element.textContent

interface TooltipProps {
  /** Without it only the children are shown. */
  text?: ReactNode
  placement?: TooltipPlacement
  /** One element. It must take the focus itself, or only the pointer finds the text. */
  children: ReactNode
}

/** A short text about what is pointed at or has the keyboard's focus. */
export const Tooltip = ({ text, placement = 'top', children }: TooltipProps) => {
  const { enterDelayMs, enterNextDelayMs, leaveDelayMs } = useTheme().component.tooltip
  const [isOpen, setIsOpen] = useState(false)
  const anchor = useRef<HTMLSpanElement>(null)
  const target = useRef<Element | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const id = useId()

  const change = (open: boolean, delay = 0) => {
    clearTimeout(timer.current)
    const apply = () => {
      target.current = anchor.current?.firstElementChild ?? null
      setIsOpen(open)
    }
    if (delay > 0) timer.current = setTimeout(apply, delay)
    else apply()
  }
  useEffect(() => () => clearTimeout(timer.current), [])

  useEffect(() => {
    const element = target.current
    if (!isOpen || !element) return
    const leaveOnEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape') setIsOpen(false)
    }
    document.addEventListener('keydown', leaveOnEscape, true)
    // What is the name already need not be read out twice.
    const describes = typeof text !== 'string' || nameOf(element) !== text
    if (describes) element.setAttribute('aria-describedby', id)
    return () => {
      lastShownAt = performance.now()
      document.removeEventListener('keydown', leaveOnEscape, true)
      if (describes) element.removeAttribute('aria-describedby')
    }
  }, [isOpen, id, text])

  // The overlay reports the pointer on itself, and a page that scrolls away below it.
  const overlay = {
    isOpen,
    shouldSkipAnimation: true,
    open: () => change(true),
    close: (immediate?: boolean) => change(false, immediate ? 0 : leaveDelayMs),
  }

  if (text === undefined || text === null || text === '') return children
  return (
    <Anchor
      ref={anchor}
      onPointerEnter={({ pointerType }) => {
        if (pointerType === 'touch') return
        const isNext = performance.now() - lastShownAt < RECENT_MS
        change(true, isOpen ? 0 : isNext ? enterNextDelayMs : enterDelayMs)
      }}
      onPointerLeave={() => change(false, leaveDelayMs)}
      onPointerDown={() => change(false)}
      onFocus={({ target }) => target.matches(':focus-visible') && change(true)}
      onBlur={() => change(false)}
    >
      {children}
      {isOpen && (
        <TooltipTriggerStateContext value={overlay}>
          <Bubble triggerRef={target} placement={placement} offset={8}>
            <Arrow>
              <svg viewBox="0 0 12 6" aria-hidden="true">
                <path d="M0 0L6 6L12 0" />
              </svg>
            </Arrow>
            <span id={id}>{text}</span>
          </Bubble>
        </TooltipTriggerStateContext>
      )}
    </Anchor>
  )
}
