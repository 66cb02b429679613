import { css, styled } from 'styled-components'
import { MixinVisuallyHidden } from '../base/mixins.ts'

interface StickyFooterProps {
  /** Where its buttons stand along the row. */
  contentPosition?: 'flex-start' | 'center' | 'flex-end'
  /** Seen only while a key has led into it: disable what must not be used. */
  $visuallyHide?: boolean
}

/** Keeps a page's save or paging buttons in sight while the page scrolls. */
export const StickyFooter = styled.div.withConfig({
  shouldForwardProp: (name) => name !== 'contentPosition',
})<StickyFooterProps>`
  position: sticky;
  z-index: 1;
  bottom: 0;
  display: flex;
  flex-wrap: wrap;
  justify-content: ${({ contentPosition = 'flex-end' }) => contentPosition};
  gap: 0.5rem;
  padding-block: 0.75rem;
  background: ${({ theme }) => theme.color.background};
  /* What scrolls below it fades away instead of being cut off. */
  box-shadow: 0 -0.75rem 0.75rem -0.25rem ${({ theme }) => theme.color.background};
  ${({ $visuallyHide }) =>
    $visuallyHide &&
    css`
      &:not(:has(:focus-visible)) {
        ${MixinVisuallyHidden}

        /* Their texts stay in them, although nobody sees that. */
        & > * {
          flex-shrink: 0;
          width: max-content;
          max-width: none;
        }
      }
    `}
`

export const StickyFooterStretch = styled(StickyFooter)`
  width: 100%;
`
