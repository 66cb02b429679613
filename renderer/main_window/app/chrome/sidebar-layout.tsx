import { type ReactNode, Suspense, useRef } from 'react'
import { useMatches, useOutlet } from 'react-router'
import { SidebarContainer } from '#renderer/design-system/sidebar'
import { FirstPage } from '#renderer/home'
import { KeptPage } from './kept-page.tsx'
import { NewPage } from './new-page.tsx'
import { useSidebarItems } from './sidebar-items.ts'
import { Toolbar } from './toolbar.tsx'

/** The page of the current route. Where that is a dialog, the page before it stays below. */
const Page = () => {
  const outlet = useOutlet()
  const isDialog = useMatches().some(({ handle }) => (handle as { isDialog?: boolean })?.isDialog)
  const page = useRef<ReactNode>(null)
  if (!isDialog) page.current = outlet
  return (
    <>
      <KeptPage isCovered={isDialog}>
        {page.current ?? (
          <Suspense fallback={null}>
            <FirstPage />
          </Suspense>
        )}
      </KeptPage>
      {isDialog && outlet}
    </>
  )
}

/** The main window's usual pages: toolbar, navigation and the page itself. */
export const SidebarLayout = () => (
  <SidebarContainer headerContent={<Toolbar hasSidebar />} {...useSidebarItems()}>
    <NewPage />
    <Page />
  </SidebarContainer>
)
