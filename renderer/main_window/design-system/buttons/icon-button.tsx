import type { ReactNode } from 'react'
import type { ButtonProps } from './button.ts'
import { QuickButton } from './quick-button.tsx'

interface IconButtonProps extends Pick<ButtonProps, 'disabled' | 'onClick'> {
  /** A text is the button's name for screen readers. */
  children?: ReactNode
}

/** The round delete button of list rows. */
export const IconButton = ({ children, ...rest }: IconButtonProps) => (
  <QuickButton
    {...rest}
    $color="danger"
    startIcon="delete"
    circle
    hideBorder
    label={typeof children === 'string' ? children : ''}
  />
)
