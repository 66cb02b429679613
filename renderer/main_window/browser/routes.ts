import type { RouteObject } from 'react-router'

export const browserRoutes: RouteObject[] = [
  {
    path: '/browser-window',
    lazy: async () => ({ Component: (await import('./browser-page.tsx')).BrowserPage }),
  },
]
