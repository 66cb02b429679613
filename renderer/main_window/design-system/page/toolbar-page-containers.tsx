import type { ComponentProps, ReactNode } from 'react'
import { keyframes, styled } from 'styled-components'
import { BannerList } from '../notices/index.ts'

const appear = keyframes`
  from { opacity: 0; }
  50% { opacity: 0.5; }
  to { opacity: 1; }
`

/** As tall as its frame at least. */
const Column = styled.div`
  display: flex;
  flex: 1 0 auto;
  flex-direction: column;

  @media (prefers-reduced-motion: no-preference) {
    animation: ${appear} 0.25s ease-in-out;
  }
`

const Frame = styled.div.attrs({ className: 'toolbar-page-container' })`
  display: flex;
  flex: 1;
  flex-direction: column;
  width: 100%;
  background: ${({ theme }) => theme.color.background};
`

/** As tall as the window without its toolbar, and scrolling by itself. */
const ScrollingFrame = styled(Frame)`
  height: calc(100vh - 2.5rem);
  overflow: hidden auto;

  /* There the main element scrolls: a second scroll bar would be out of reach for keys and skip link. */
  main & {
    flex: 1 0 auto;
    height: auto;
    overflow: visible;
  }
`

const content = (children: ReactNode) => (
  <Column>
    <BannerList />
    {children}
  </Column>
)

/** A page with banners above it. */
export const ToolbarPageContainer = ({ children, ...rest }: ComponentProps<'div'>) => (
  <ScrollingFrame {...rest}>{content(children)}</ScrollingFrame>
)

/** The same, but never taller than its content asks for. */
export const FlexToolbarPageContainer = ({ children, ...rest }: ComponentProps<'div'>) => (
  <Frame {...rest}>{content(children)}</Frame>
)
