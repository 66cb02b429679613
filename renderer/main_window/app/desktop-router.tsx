import { createHashRouter } from 'react-router'
import { RouteErrorBoundary } from '#renderer/design-system'
import { landingRoutes, workspaceRoutes } from '#renderer/home'
import { PanelRootLayout, panelRoutes } from '#renderer/panel'
import { PageSplash } from './page-splash.tsx'
import { reportProblem } from './problem-reports.ts'
import { AuthCallbackPage } from './session/auth-callback-page.tsx'
import { AuthenticatedLayout } from './session/authenticated-layout.tsx'
import { WindowFrame } from './window-frame.tsx'

/** Every route of the windows. A feature adds its own in one line; its pages load when they are visited. */
export const createDesktopRouter = () =>
  createHashRouter([
    {
      errorElement: <RouteErrorBoundary onError={reportProblem} />,
      HydrateFallback: PageSplash,
      children: [
        {
          Component: WindowFrame,
          children: [...landingRoutes, { path: '/authcallback', Component: AuthCallbackPage }],
        },
        { Component: AuthenticatedLayout, children: [...workspaceRoutes] },
        { Component: PanelRootLayout, children: [...panelRoutes] },
      ],
    },
  ])
