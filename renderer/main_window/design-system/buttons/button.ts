import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { ButtonElement, type ButtonElementProps } from './button-element.tsx'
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

export interface ButtonProps extends ButtonElementProps {
  $color?: ButtonColor
  $size?: ButtonSize
  $dashed?: boolean
  $pill?: boolean
}

/**
 * The one push button and link of the interface. It is a styled element itself, so that `styled(Button)`
 * takes the look-only properties too.
 */
export const Button = styled(ButtonElement).attrs<ButtonProps>(({ $color = 'primary' }) => ({
  isText: isTextStyled($color),
}))`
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
  ${({ $color = 'primary', disabled }) =>
    disabled && (isTextStyled($color) ? disabledTextButtonStyles : disabledButtonStyles)}
`
