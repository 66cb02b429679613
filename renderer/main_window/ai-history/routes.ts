import type { RouteObject } from 'react-router'

/** What the assistant did, as a list and one by one. */
export const historyRoutes: RouteObject[] = [
  {
    path: '/ai-history',
    lazy: async () => ({ Component: (await import('./list/list-page.tsx')).HistoryPage }),
  },
  {
    path: '/ai-history/:sessionId',
    lazy: async () => ({ Component: (await import('./session/session-page.tsx')).SessionPage }),
  },
]
