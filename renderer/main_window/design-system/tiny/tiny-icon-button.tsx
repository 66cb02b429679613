import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { Icon, type IconName, type IconWeight } from '../icons/index.ts'
import { Tooltip, type TooltipPlacement } from '../kit/index.ts'
import { getTinyVariantBackground, getTinyVariantColor, type TinyVariant } from '../theme/tiny-variants.ts'
import { tinyHover } from './tiny-row.ts'

const Square = styled.button<{ $variant: TinyVariant }>`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 1.625rem;
  min-width: 24px;
  height: 1.625rem;
  min-height: 24px;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.md};
  background: ${({ theme, $variant }) => getTinyVariantBackground($variant, theme)};
  color: ${({ theme, $variant }) => getTinyVariantColor($variant, theme)};
  cursor: pointer;
  ${MixinFocusVisible}
  ${MixinLargeTarget}

  &:hover:not(:disabled),
  &[aria-pressed='true'] {
    ${tinyHover}
  }

  &:disabled {
    cursor: default;
  }

  &:disabled:not([aria-pressed='true']) {
    opacity: 0.45;
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      background-color 0.15s,
      border-color 0.15s,
      color 0.15s;
  }
`

export interface TinyIconButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  icon: IconName
  /** The button's name for screen readers. */
  label: string
  tooltip?: string
  tooltipPlacement?: TooltipPlacement
  /** In rem. */
  iconSize?: number
  iconWeight?: IconWeight
  variant?: TinyVariant
}

export const TinyIconButton = ({
  icon,
  label,
  tooltip,
  tooltipPlacement,
  iconSize = 1,
  iconWeight = 'bold',
  variant = 'diminished_accent',
  ...rest
}: TinyIconButtonProps) => (
  <Tooltip text={tooltip} placement={tooltipPlacement}>
    <Square type="button" aria-label={label} {...rest} $variant={variant}>
      <Icon name={icon} size={iconSize} weight={iconWeight} />
    </Square>
  </Tooltip>
)
