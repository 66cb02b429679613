import { css, styled } from 'styled-components'
import { MAIN_CONTENT_ID } from '#renderer/navigation'

/** Fills the window, but for so many pixels that something else takes. */
export const BodyLayout = styled.div<{ $offset?: number }>`
  position: relative;
  display: flex;
  flex: 1;
  flex-direction: column;
  height: calc(100dvh - ${({ $offset = 0 }) => $offset}px);
  overflow: hidden;
`

/** Above the page, whatever that draws behind itself. */
export const BodyHeaderWrapper = styled.div`
  position: relative;
  z-index: 1;
  flex-shrink: 0;
  width: 100%;
`

export const BodyPageContent = styled.div`
  display: flex;
  flex: 1;
  min-height: 0;
  overflow: hidden auto;
`

/** With `data-managed="true"` a bar at its side tells that the page belongs to somebody else's organization. */
export const BodyMainContent = styled.main.attrs({ id: MAIN_CONTENT_ID, tabIndex: -1 })`
  view-transition-name: page;
  position: relative;
  display: flex;
  flex: 1;
  flex-direction: column;
  min-width: 0;
  overflow: hidden auto;
  /* What the keyboard leads to stands between the way to the page and its buttons, not below them. */
  scroll-padding-block: 5rem 5.5rem;
  outline: none;

  ${({ theme }) => css`
    &[data-managed='true'] {
      border-inline-start: 10px solid ${theme.color.indicator};
    }
  `}
`

export const ContentWrapper = styled.div`
  padding: 1rem 1rem 2rem;
`
