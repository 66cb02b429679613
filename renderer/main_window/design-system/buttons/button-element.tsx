import {
  Children,
  type ComponentProps,
  type FocusEvent,
  type HTMLAttributes,
  type MouseEventHandler,
  type ReactNode,
  type Ref,
  useState,
} from 'react'
import { Link, type To, useResolvedPath } from 'react-router'
import { styled } from 'styled-components'
import { useOpensDialog } from '../hooks/index.ts'
import { Icon, type IconName } from '../icons/index.ts'

const Words = styled.span`
  min-width: 0;
  overflow-wrap: break-word;

  /* Words need more room towards the edge than icons do. */
  &:first-child {
    padding-inline-start: 0.25rem;
  }

  &:last-child {
    padding-inline-end: 0.25rem;
  }

  /* The lines of a long text begin below one another, beside their icon. */
  &:not(:only-child) {
    text-align: start;
  }
`

/** Taller than a line of text, but no reason for a taller button. */
const ButtonIcon = styled(Icon)`
  margin-block: -0.25rem;
`

/** Has the page fade into the next one. */
const PageLink = (props: ComponentProps<typeof Link>) => {
  const { pathname } = useResolvedPath(props.to)
  return <Link {...props} viewTransition={!useOpensDialog()(pathname)} />
}

const isWords = (children: ReactNode) =>
  Children.count(children) > 0 &&
  Children.toArray(children).every((child) => typeof child === 'string' || typeof child === 'number')

export interface ButtonElementProps extends Omit<HTMLAttributes<HTMLElement>, 'color'> {
  ref?: Ref<HTMLButtonElement> | Ref<HTMLAnchorElement>
  type?: 'button' | 'submit' | 'reset'
  onClick?: MouseEventHandler<HTMLElement>
  disabled?: boolean
  /** Makes it a hyperlink. */
  href?: string
  /** Makes it a link to one of the application's own pages. */
  to?: To
  target?: string
  rel?: string
  startIcon?: IconName
  endIcon?: IconName
  /** In the units of `Icon`. */
  iconSize?: number
  startComponent?: ReactNode
  endComponent?: ReactNode
}

/** What a button is and holds, without any look. */
export const ButtonElement = ({
  ref,
  type = 'button',
  onClick,
  disabled = false,
  href,
  to,
  target,
  startIcon,
  endIcon = target === '_blank' && href?.startsWith('http') ? 'externalLink' : undefined,
  isText,
  iconSize = isText ? 1 : 1.5,
  startComponent,
  endComponent,
  className = '',
  children,
  onFocus,
  onBlur,
  ...rest
}: ButtonElementProps & { isText: boolean }) => {
  const [hasFocus, setHasFocus] = useState(false)
  const shared = {
    ...rest,
    onFocus: (event: FocusEvent<HTMLElement>) => {
      setHasFocus(true)
      onFocus?.(event)
    },
    onBlur: (event: FocusEvent<HTMLElement>) => {
      // When people go to another program it still has the focus of its window, and they come back to it.
      setHasFocus(event.currentTarget === document.activeElement)
      onBlur?.(event)
    },
    className: `core-button ${isText ? 'text-button ' : ''}${className}`,
    children: (
      <>
        {startComponent}
        {startIcon && <ButtonIcon name={startIcon} size={iconSize} />}
        {!isText && isWords(children) ? <Words>{children}</Words> : children}
        {endComponent}
        {endIcon && <ButtonIcon name={endIcon} size={iconSize} />}
      </>
    ),
  }
  const linkRef = ref as Ref<HTMLAnchorElement>

  if (href === undefined && to === undefined)
    return (
      <button
        {...shared}
        ref={ref as Ref<HTMLButtonElement>}
        type={type}
        // Pressed and busy with it, it keeps the focus: without one the keyboard would be lost.
        disabled={disabled && !hasFocus}
        aria-disabled={disabled || undefined}
        onClick={disabled ? (event) => event.preventDefault() : onClick}
      />
    )
  // Without an address there is nowhere to go, by pointer, key or screen reader.
  if (disabled) return <a {...shared} ref={linkRef} role="link" aria-disabled="true" />
  if (href !== undefined)
    return <a {...shared} ref={linkRef} href={href} target={target ?? '_self'} onClick={onClick} />
  return <PageLink {...shared} ref={linkRef} to={to ?? ''} target={target} onClick={onClick} />
}
