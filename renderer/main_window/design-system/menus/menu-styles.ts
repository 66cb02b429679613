import { css, styled } from 'styled-components'
import { borderRadius, boxShadow } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'
import { TextSize85, TextSize100 } from '../type/index.ts'

export const MENU_ICON_SIZE = 16

export const MixinPopoverSurface = css`
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.frame};
  box-shadow: ${boxShadow.hover};
  background: ${({ theme }) => theme.color.accentCard};
  color: ${({ theme }) => theme.color.text};
  overflow: hidden;
`

/** Menus reach to the edge of what scrolls: a ring around the element would be cut off. */
export const innerFocusRing = css`
  ${MixinFocusVisible}

  &:focus-visible {
    outline-offset: -2px !important;
  }
`

export const MixinMenuBaseLink = css`
  text-decoration: none;
  ${innerFocusRing}

  &&:is(:hover, :focus) {
    text-decoration: underline;
    text-underline-offset: 0.15rem;
  }
`

export const MixinMenuFlexContainer = css`
  display: flex;
  align-items: center;
`

/** Unseen, but read by screen readers. */
export const MixinMenuHideContent = css`
  position: absolute;
  width: 0;
  height: 0;
  margin: 0;
  padding: 0;
  clip-path: inset(50%);
  overflow: hidden;
  white-space: nowrap;
`

/*
 * While the keyboard's focus is in a menu, all of it shows: what is unseen could still be reached with the
 * Tab key, and nobody would know where the focus is.
 */

export const MixinMenuMediaHide = css`
  @media (max-width: 500px) {
    nav:not(:has(:focus-visible)) & {
      ${MixinMenuHideContent}
    }
  }
`

export const MixinMenuCollapseHide = css`
  [data-collapsed='true']:not(:has(:focus-visible)) & {
    ${MixinMenuHideContent}
  }
`

/** Marks where the user is, at the start of a row. */
export const MenuActiveBar = styled.span<{ $active: boolean }>`
  flex: 0 0 6px;
  height: 1.75rem;
  margin-block: 0.25rem;
  border-radius: 0 3px 3px 0;
  background: ${({ theme, $active }) => ($active ? theme.color.accent : 'transparent')};
`

/** Long names take two lines, which fit into a row: who speaks has to read all of them. */
export const MenuLabelText = styled.span`
  min-width: 0;
  padding-inline-end: 0.25rem;
  ${TextSize85}
  line-height: 1.2;
  overflow-wrap: anywhere;
`

export const MenuTruncate = styled(MenuLabelText)`
  ${MixinMenuMediaHide}
  ${MixinMenuCollapseHide}
`

export const MixinMenuSubItemRow = css`
  ${MixinMenuFlexContainer}
  width: 100%;
  min-height: 2.5rem;
  padding: 0;
  border: 0;
  background: none;
  text-align: start;
  cursor: pointer;
  ${innerFocusRing}

  &:is(:hover, :focus, :focus-within) {
    background: ${({ theme }) => theme.color.border};
  }
`

export const MixinMenuItemRow = css`
  ${MixinMenuSubItemRow}
  color: ${({ theme }) => theme.color.text};
  ${TextSize100}
`

export const MixinMenuItemLabel = css`
  color: ${({ theme }) => theme.color.textBody};

  &:is(.active, :hover, :focus) {
    color: ${({ theme }) => theme.color.text};
  }
`

export const MixinMenuSubItemLabel = css`
  ${TextSize85}
  ${MixinMenuItemLabel}
`
