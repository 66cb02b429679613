import { Outlet } from 'react-router'
import { AlertSnackbar } from '#renderer/alerts'
import { PageBodyLayout, ScrollToTopOnNavigate } from '#renderer/design-system/page'
import { NewPage } from './new-page.tsx'
import { Toolbar } from './toolbar.tsx'

/** A page of the main window without its navigation. */
export const ToolbarLayout = () => (
  <PageBodyLayout headerContent={<Toolbar />}>
    <NewPage />
    <ScrollToTopOnNavigate />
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
