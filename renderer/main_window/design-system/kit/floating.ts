import { css } from 'styled-components'
import { borderRadius, boxShadow } from '#shared/theme'
import { MixinAnimationFadeFast } from '../base/mixins.ts'
import { MixinTypographyBodySmall } from '../type/index.ts'

/**
 * The kit puts buttons that nobody sees into whatever floats; they close it. In some languages they are called like a
 * button that is seen, and whoever says "click close" would be asked which of them they mean.
 */
export const withoutUnseenButtons = css`
  > :has(> button[tabindex='-1']:only-child) {
    display: none;
  }
`

/** The ground of everything that floats above the page: menus, lists, pickers. */
export const floatingSurface = css`
  ${withoutUnseenButtons}
  padding: 0.25rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.frame};
  background: ${({ theme }) => theme.color.card};
  box-shadow: ${boxShadow.hover};
  color: ${({ theme }) => theme.color.text};
  font-family: ${({ theme }) => theme.component.fontFamily};
  overflow: auto;

  @media (prefers-reduced-motion: no-preference) {
    ${MixinAnimationFadeFast}
  }
`

/** One choice in a menu or list. */
export const floatingItem = css`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-height: ${({ theme }) => (theme.scaleSize > 16 ? '44px' : '2.5rem')};
  padding: 0.375rem 0.625rem;
  border-radius: ${borderRadius.sm};
  ${MixinTypographyBodySmall}
  overflow-wrap: anywhere;
  cursor: pointer;
  outline: none;

  &[data-focused],
  &[data-hovered] {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[data-focus-visible] {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -2px;
  }

  &[data-selected] {
    background: ${({ theme }) => theme.color.accentCard};
    font-weight: 500;
  }

  &[data-disabled] {
    opacity: 0.45;
    cursor: default;
  }
`
