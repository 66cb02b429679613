import type { RouteObject } from 'react-router'

/** The panel loads on demand: the main window never shows it. */
export const panelRoutes: RouteObject[] = [
  {
    path: '/overlay/devices/:deviceId/panel',
    lazy: async () => ({ Component: (await import('./window/index.ts')).PanelLayout }),
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('./window/index.ts')).PanelOverlayPage }),
      },
    ],
  },
]
