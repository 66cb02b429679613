import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinLargeTarget } from '../base/mixins.ts'
import {
  getTinyVariantBackground,
  getTinyVariantColor,
  getTinyVariantHoverBackground,
  getTinyVariantHoverColor,
  type TinyVariant,
} from '../theme/tiny-variants.ts'
import { BodyXXSmall } from '../type/index.ts'

interface TinyLook {
  $variant?: TinyVariant
}

/** From this root size on, the interface is enlarged for people who need large targets. */
export const LARGE_SCALE = 20

export const TinyRow = styled.span<TinyLook>`
  display: inline-flex;
  align-items: center;
  gap: 0.25rem;
  max-width: 100%;
  padding: ${({ $variant }) => ($variant?.startsWith('diminished') ? 0 : '0.1rem 0.4rem')};
  border-radius: ${borderRadius.sm};
  background: ${({ theme, $variant = '' }) => getTinyVariantBackground($variant, theme) ?? 'none'};
  color: ${({ theme, $variant = '' }) => getTinyVariantColor($variant, theme) ?? theme.color.text};

  && {
    text-decoration: ${({ $variant }) => ($variant?.startsWith('underline') ? 'underline' : 'none')};
  }
`

export const TinyText = styled(BodyXXSmall).attrs({ as: 'span' })`
  min-width: 0;
  color: inherit;
`

export const BoldTinyText = styled(TinyText)`
  font-weight: 700;
`

/** Colours under the pointer, and for what is pressed or has the keyboard's focus. */
export const tinyHover = css<TinyLook>`
  background: ${({ theme, $variant = '' }) => getTinyVariantHoverBackground($variant, theme)};
  color: ${({ theme, $variant = '' }) => getTinyVariantHoverColor($variant, theme)};
`

export const TinyButtonRow = styled(TinyRow)<{ $borderRadius?: keyof typeof borderRadius }>`
  min-height: ${({ theme }) => (theme.scaleSize >= LARGE_SCALE ? 44 : 24)}px;
  padding: 0.1rem 0.4rem;
  border: 0;
  border-radius: ${({ $borderRadius = 'sm' }) => borderRadius[$borderRadius]};
  font: inherit;
  text-align: left;
  cursor: pointer;
  user-select: none;
  ${MixinLargeTarget}

  &:is(:hover, :focus-visible):not(:disabled, [aria-disabled='true']) {
    ${tinyHover}
  }

  &:is(:disabled, [aria-disabled='true']) {
    opacity: 0.45;
    cursor: default;
  }
`

export const TinyButtonWrapper = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
`
