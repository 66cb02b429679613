import { Children, type HTMLAttributes, type MouseEventHandler, type ReactNode, type Ref } from 'react'
import { Link, type To } from 'react-router'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon, type IconName } from '../icons/index.ts'
import { type ButtonColor, buttonColors, isTextStyled } from './button-looks.ts'
import {
  aaaSizeStyles,
  type ButtonSize,
  buttonBaseStyles,
  disabledButtonStyles,
  disabledTextButtonStyles,
  sizeStyles,
  textButtonBaseStyles,
} from './button-styles.ts'

interface Look {
  $color?: ButtonColor
  $size?: ButtonSize
  $dashed?: boolean
  $pill?: boolean
}

const look = css<Look & { $disabled: boolean }>`
  ${({ $color = 'primary', $size = 'medium', theme }) =>
    isTextStyled($color)
      ? textButtonBaseStyles
      : css`
          ${buttonBaseStyles}
          ${buttonColors($color)}
          ${(theme.scaleSize > 16 ? aaaSizeStyles : sizeStyles)[$size]}
        `}
  ${({ $dashed }) => $dashed && 'border-style: dashed;'}
  ${({ $pill }) => $pill && `border-radius: ${borderRadius.pill};`}
  ${({ $color = 'primary', $disabled }) =>
    $disabled && (isTextStyled($color) ? disabledTextButtonStyles : disabledButtonStyles)}
`

const PushButton = styled.button<Look & { $disabled: boolean }>`
  ${look}
`
const Hyperlink = styled.a<Look & { $disabled: boolean }>`
  ${look}
`
const RouteLink = styled(Link)<Look & { $disabled: boolean }>`
  ${look}
`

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
`

/** Taller than a line of text, but no reason for a taller button. */
const ButtonIcon = styled(Icon)`
  .core-button:not(.text-button) > & {
    margin-block: -0.25rem;
  }
`

const isWords = (children: ReactNode) =>
  Children.count(children) > 0 &&
  Children.toArray(children).every((child) => typeof child === 'string' || typeof child === 'number')

export interface ButtonProps extends Look, Omit<HTMLAttributes<HTMLElement>, 'color'> {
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

/** The one push button and link of the interface. */
export const Button = ({
  ref,
  type = 'button',
  disabled = false,
  href,
  to,
  target,
  startIcon,
  endIcon = target === '_blank' && href?.startsWith('http') ? 'externalLink' : undefined,
  $color = 'primary',
  iconSize = isTextStyled($color) ? 1 : 1.5,
  startComponent,
  endComponent,
  className = '',
  children,
  ...rest
}: ButtonProps) => {
  const isText = isTextStyled($color)
  const shared = {
    ...rest,
    $color,
    $disabled: disabled,
    className: `core-button ${isText ? 'text-button ' : ''}${className}`.trim(),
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
    return <PushButton {...shared} ref={ref as Ref<HTMLButtonElement>} type={type} disabled={disabled} />
  // Without an address there is nowhere to go, by pointer, key or screen reader.
  if (disabled)
    return <Hyperlink {...shared} ref={linkRef} onClick={undefined} role="link" aria-disabled="true" />
  if (href !== undefined)
    return <Hyperlink {...shared} ref={linkRef} href={href} target={target ?? '_self'} />
  return <RouteLink {...shared} ref={linkRef} to={to ?? ''} target={target} viewTransition />
}
