import { createHashRouter } from 'react-router'
import { RouteErrorBoundary } from '#renderer/design-system'
import { gateRoutes, landingRoutes, workspaceRoutes } from '#renderer/home'
import { PanelRootLayout, panelRoutes } from '#renderer/panel'
import { SidebarLayout, ToolbarAlertsLayout, ToolbarLayout } from './chrome/layouts.tsx'
import { PageSplash } from './page-splash.tsx'
import { reportProblem } from './problem-reports.ts'
import { AuthCallbackPage } from './session/auth-callback-page.tsx'
import { AuthenticatedLayout } from './session/authenticated-layout.tsx'

/** Every route of the windows. A feature adds its own in one line; its pages load when they are visited. */
export const createDesktopRouter = () =>
  createHashRouter([
    {
      errorElement: <RouteErrorBoundary onError={reportProblem} />,
      HydrateFallback: PageSplash,
      children: [
        { Component: ToolbarAlertsLayout, children: [...landingRoutes] },
        { path: '/authcallback', Component: AuthCallbackPage },
        {
          Component: AuthenticatedLayout,
          children: [
            { Component: SidebarLayout, children: [...workspaceRoutes] },
            { Component: ToolbarLayout, children: [...gateRoutes] },
          ],
        },
        { Component: PanelRootLayout, children: [...panelRoutes] },
      ],
    },
  ])
