import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import { type IconName, borderRadius as radii } from '#shared/theme'
import { tintOf } from '../theme/with-alpha.ts'
import { Icon } from './icon.tsx'

const Badge = styled.span<{ $color?: string; $side: number; $radius: string }>`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  box-sizing: content-box;
  width: ${({ $side }) => $side}rem;
  height: ${({ $side }) => $side}rem;
  padding: ${({ $side }) => $side / 2}rem;
  border-radius: ${({ $radius }) => $radius};
  background: ${({ theme, $color }) => ($color ? tintOf($color, theme.mode) : 'transparent')};
`

interface IconBadgeProps extends Omit<ComponentProps<'span'>, 'children'> {
  name: IconName
  /** Hexadecimal, of three or six digits; it also tints the ground. */
  iconColor?: string
  iconSize?: number
  circle?: boolean
  borderRadius?: string
}

/** An icon on a square or disc tinted with its colour. */
export const IconBadge = ({
  name,
  iconColor,
  iconSize = 42,
  circle = false,
  borderRadius = circle ? radii.round : radii.sm,
  ...rest
}: IconBadgeProps) => (
  <Badge {...rest} $color={iconColor} $side={(iconSize * 1.3) / 16} $radius={borderRadius}>
    <Icon name={name} size={iconSize} color={iconColor} />
  </Badge>
)
