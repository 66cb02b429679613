import { css, styled } from 'styled-components'

const pinned = {
  right: css`inset: 0 0 0 auto;`,
  left: css`inset: 0 auto 0 0;`,
  top: css`inset: 0 0 auto;`,
  bottom: css`inset: auto 0 0;`,
}

/** Pinned to the panel's edge of the screen. Only its content takes the pointer. */
export const EdgeAnchor = styled.div`
  position: fixed;
  z-index: 100;
  ${({ theme }) => pinned[theme.panelPosition]}
  pointer-events: none;

  & > * {
    pointer-events: auto;
  }
`
