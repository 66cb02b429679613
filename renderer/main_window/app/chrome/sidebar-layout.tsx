import { Outlet } from 'react-router'
import { SidebarContainer } from '#renderer/design-system/sidebar'
import { useSidebarItems } from './sidebar-items.ts'
import { Toolbar } from './toolbar.tsx'

/** The main window's usual pages: toolbar, navigation and the page itself. */
export const SidebarLayout = () => (
  <SidebarContainer headerContent={<Toolbar hasSidebar />} {...useSidebarItems()}>
    <Outlet />
  </SidebarContainer>
)
