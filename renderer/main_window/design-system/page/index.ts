/** What every page is laid into: the window's body with one scrolling main element, and page containers. */
export {
  BodyHeaderWrapper,
  BodyLayout,
  BodyMainContent,
  BodyPageContent,
  ContentWrapper,
} from './body.ts'
export { PageBodyLayout } from './page-body-layout.tsx'
export { PageContainer } from './page-container.tsx'
export { ScrollToTopOnNavigate } from './scroll-to-top-on-navigate.ts'
export { SkipToMainLink } from './skip-to-main-link.tsx'
export { TexturedBackground } from './textured-background.ts'
export { ToolbarPage } from './toolbar-page.tsx'
export {
  FlexToolbarPageContainer,
  PageBannersContext,
  ToolbarPageContainer,
} from './toolbar-page-containers.tsx'
