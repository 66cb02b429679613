import { Children, isValidElement, type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { css, styled } from 'styled-components'

/** The only entrance: a name from elsewhere falls back to it. */
const fadeInUp = css`
  opacity: 0;
  transform: translateY(1.5rem);
`

/**
 * The Tab key gets there before it has come in: a list that grows doesn't lose the focus, and nobody has to wait. A
 * pointer would press what nobody sees.
 */
const Entrance = styled.div<{ $isShown: boolean; $fullWidth: boolean }>`
  display: flex;
  flex: ${({ $fullWidth }) => ($fullWidth ? '1 1 0' : '0 1 auto')};
  min-width: 0;

  & > * {
    flex-grow: 1;
    min-width: 0;
  }

  @media (prefers-reduced-motion: no-preference) {
    transition: var(--duration) cubic-bezier(0.4, 0, 0.2, 1) var(--delay);
    transition-property: opacity, transform;
    ${({ $isShown }) => !$isShown && fadeInUp}
    ${({ $isShown }) => !$isShown && 'pointer-events: none;'}

    @starting-style {
      ${fadeInUp}
    }

    /* Not for a press: it would end where the child no longer is. */
    &:has(:focus-visible) {
      opacity: 1;
      transform: none;
      transition: none;
      pointer-events: auto;
    }
  }
`

interface AnimatedContainerProps {
  children: ReactNode
  /** False keeps the children back. */
  trigger?: boolean
  /** Between the entrances of two children, in milliseconds. */
  staggerDelay?: number
  /** Of one entrance, in milliseconds. */
  baseDuration?: number
  animation?: string
  startDelay?: number
  /** The last child has come in. */
  onComplete?(): void
  /** The children share the free width. */
  fullWidth?: boolean
}

/** Lets its children come in one after another. They stand in the parent's own row, column or grid. */
export const AnimatedContainer = ({
  children,
  trigger = true,
  staggerDelay = 120,
  baseDuration = 420,
  startDelay = 0,
  onComplete,
  fullWidth = false,
}: AnimatedContainerProps) => {
  const items = Children.toArray(children)
  const [isShown, setIsShown] = useState(false)

  const complete = useEffectEvent(() => onComplete?.())
  const entrancesLast = useEffectEvent(() => (items.length - 1) * staggerDelay + baseDuration)
  useEffect(() => {
    setIsShown(false)
    if (!trigger) return
    const timers = [setTimeout(() => setIsShown(true), startDelay)]
    if (items.length > 0) timers.push(setTimeout(complete, startDelay + entrancesLast()))
    return () => timers.forEach(clearTimeout)
  }, [trigger, startDelay, items.length])

  return items.map((item, index) => (
    <Entrance
      key={isValidElement(item) ? item.key : index}
      $isShown={isShown}
      $fullWidth={fullWidth}
      style={{ '--duration': `${baseDuration}ms`, '--delay': `${index * staggerDelay}ms` }}
    >
      {isValidElement(item) ? item : <div>{item}</div>}
    </Entrance>
  ))
}
