import type { ComponentProps } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon, type IconName } from '../icons/index.ts'
import { Tooltip } from '../kit/index.ts'
import { tintOf } from '../theme/with-alpha.ts'
import { TextSize90, TextSize100, TextSize200 } from '../type/index.ts'

const sizes = {
  small: {
    icon: 16,
    style: css`
      padding: 0.25rem 0.5rem;
      font-weight: 400;
      ${TextSize90}
    `,
  },
  medium: {
    icon: 20,
    style: css`
      padding: 0.5rem 1rem;
      font-weight: 500;
      ${TextSize100}
    `,
  },
  large: {
    icon: 24,
    style: css`
      padding: 0.75rem 1.5rem;
      font-weight: 700;
      ${TextSize200}
    `,
  },
}

type Size = keyof typeof sizes

interface Look {
  $size: Size
  $color?: string
  $upperCase: boolean
  $pill: boolean
}

const Chip = styled.span<Look>`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  gap: 0.5rem;
  width: fit-content;
  max-width: 100%;
  border-radius: ${({ $pill }) => ($pill ? '50px' : borderRadius.sm)};
  background: ${({ theme, $color }) => ($color ? tintOf($color, theme.mode) : theme.tag.background)};
  color: ${({ theme, $color }) => ($color ? `#${$color.replace('#', '')}` : theme.tag.text)};
  line-height: 1.25;
  ${({ $size }) => sizes[$size].style}
  ${({ $upperCase }) => $upperCase && 'text-transform: uppercase;'}
`

interface TagProps extends Omit<ComponentProps<'span'>, 'children' | 'color'> {
  label: string
  iconName?: IconName
  size?: Size
  /** Hexadecimal, of three or six digits; it also tints the ground. */
  color?: string
  upperCase?: boolean
  /** Fully curved ends. */
  pill?: boolean
  tooltip?: string
}

export const Tag = ({
  label,
  iconName,
  size = 'medium',
  color,
  upperCase = false,
  pill = false,
  tooltip,
  ...rest
}: TagProps) => (
  <Tooltip text={tooltip}>
    <Chip
      // What only the tooltip says must be reached without a pointer too.
      tabIndex={tooltip ? 0 : undefined}
      {...rest}
      $size={size}
      $color={color}
      $upperCase={upperCase}
      $pill={pill}
    >
      {iconName && <Icon name={iconName} size={sizes[size].icon} />}
      {label}
    </Chip>
  </Tooltip>
)
