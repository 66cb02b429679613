import { type ComponentProps, type ComponentType, createContext, type ReactNode, use } from 'react'
import { keyframes, styled } from 'styled-components'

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

/** Draws the banners above each page's content. Whoever has them provides it. */
export const PageBannersContext = createContext<ComponentType | null>(null)

const Content = ({ children }: { children: ReactNode }) => {
  const Banners = use(PageBannersContext)
  return (
    <Column>
      {Banners && <Banners />}
      {children}
    </Column>
  )
}

/** A page with banners above it. */
export const ToolbarPageContainer = ({ children, ...rest }: ComponentProps<'div'>) => (
  <ScrollingFrame {...rest}>
    <Content>{children}</Content>
  </ScrollingFrame>
)

/** The same, but never taller than its content asks for. */
export const FlexToolbarPageContainer = ({ children, ...rest }: ComponentProps<'div'>) => (
  <Frame {...rest}>
    <Content>{children}</Content>
  </Frame>
)
