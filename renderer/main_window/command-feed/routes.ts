import type { RouteObject } from 'react-router'

export const commandFeedRoutes: RouteObject[] = [
  {
    path: '/command-feed',
    lazy: async () => ({ Component: (await import('./command-feed-page.tsx')).CommandFeedPage }),
  },
]
