import { Outlet } from 'react-router'
import { AlertSnackbar } from '#renderer/design-system/notices'
import { PageBodyLayout } from '#renderer/design-system/page'
import { SidebarContainer } from '#renderer/design-system/sidebar'
import { useSidebarItems } from './sidebar-items.ts'
import { Toolbar } from './toolbar.tsx'

/** The main window's usual pages: toolbar, navigation and the page itself. */
export const SidebarLayout = () => (
  <SidebarContainer headerContent={<Toolbar hasSidebar />} {...useSidebarItems()}>
    <Outlet />
  </SidebarContainer>
)

/** A signed-in page that nobody is to leave by the navigation. */
export const ToolbarLayout = () => (
  <PageBodyLayout headerContent={<Toolbar />}>
    <Outlet />
  </PageBodyLayout>
)

/** The same with toasts, for pages without a session around them. */
export const ToolbarAlertsLayout = () => (
  <PageBodyLayout headerContent={<Toolbar />}>
    <AlertSnackbar />
    <Outlet />
  </PageBodyLayout>
)
