import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { VisuallyHidden } from '../type/index.ts'
import { Button, type ButtonProps } from './button.ts'

interface QuickButtonProps extends ButtonProps {
  /** The button's name for screen readers. */
  label: string
  circle?: boolean
  hideBorder?: boolean
}

/** A button that shows only its icon, given as `startIcon`. */
export const QuickButton = styled(Button).attrs<
  QuickButtonProps & { $circle?: boolean; $hideBorder?: boolean }
>(({ label, circle, hideBorder, $color = 'secondary' }) => ({
  $color,
  $size: 'quick',
  $circle: circle,
  $hideBorder: hideBorder,
  children: <VisuallyHidden>{label}</VisuallyHidden>,
  label: undefined,
  circle: undefined,
  hideBorder: undefined,
}))`
  gap: 0;
  width: fit-content;
  padding: 0;
  ${({ $circle }) => $circle && `border-radius: ${borderRadius.round};`}
  ${({ $hideBorder }) =>
    $hideBorder &&
    css`
      &,
      &:hover {
        border: 0;
      }
    `}

  & > [aria-hidden] {
    margin: 0;
    padding: 0.5rem;
  }
`
