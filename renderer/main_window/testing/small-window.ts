import { css, styled } from 'styled-components'

/** A small window within a page: whatever fills a window, or is fixed to it, stays in here. */
export const SmallWindow = styled.div<{ $fitsContent?: boolean }>`
  position: relative;
  display: flex;
  flex-direction: column;
  width: 100%;
  height: ${({ $fitsContent }) => ($fitsContent ? 'auto' : '30rem')};
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: 0.625rem;
  background: ${({ theme }) => theme.color.background};
  box-shadow: 0 1rem 2rem -1.25rem rgba(5, 19, 33, 0.25);
  overflow: hidden auto;
  transform: scale(1);

  ${({ $fitsContent }) =>
    !$fitsContent &&
    css`
      && > * {
        flex: 1 0 auto;
        height: 100%;
        min-height: 100%;
      }
    `}
`
