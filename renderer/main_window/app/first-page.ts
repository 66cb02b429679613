import type { RouteObject } from 'react-router'
import { landingRoutes, workspaceRoutes } from '#renderer/home'
import { prepareCloud, storedRefreshToken } from '#renderer/session'

const load = ({ lazy }: RouteObject) => {
  if (typeof lazy === 'function') void lazy()
}

/** Has the first page fetched while the rest of the window is still being set up. */
export const fetchFirstPage = (): void => {
  // Other windows begin elsewhere.
  if (!/^(#\/?|#\/login)?$/.test(window.location.hash)) return
  if (storedRefreshToken()) {
    void prepareCloud()
    void import('./account-window.ts')
    workspaceRoutes.forEach(load)
  } else landingRoutes.forEach(load)
}
