import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { PlainIconButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius, type IconName } from '#shared/theme'

const Square = styled(PlainIconButton)`
  flex-shrink: 0;
  width: 32px;
  min-width: 32px;
  height: 32px;
  border-radius: ${borderRadius.md};

  &&:focus:not(:focus-visible) {
    outline: none;
  }

  &:hover:not(:disabled) {
    background: color-mix(in srgb, currentcolor 12%, transparent);
    opacity: 1;
  }

  &:disabled {
    opacity: 0.4;
    cursor: default;
  }
`

interface StripButtonProps extends ComponentProps<'button'> {
  icon: IconName
  label: string
}

/**
 * A button of the strip. Its name is shown by the system: a tooltip of our own would disappear below the web page.
 */
export const StripButton = ({ icon, label, ...rest }: StripButtonProps) => (
  <Square aria-label={label} title={label} {...rest}>
    <Icon name={icon} sizeInPx={16} weight="bold" />
  </Square>
)
