import { createContext, use, useCallback } from 'react'
import { matchRoutes, type RouteObject } from 'react-router'

/** Every route that the windows have. */
export const RegisteredRoutes = createContext<readonly RouteObject[]>([])

/** Tells whether an address leads anywhere: the way to a page appears together with the page. */
export const useIsRouteRegistered = (): ((href: string) => boolean) => {
  const routes = use(RegisteredRoutes)
  return useCallback(
    (href) => href !== '#' && matchRoutes([...routes], new URL(href, 'route://window/').pathname) !== null,
    [routes],
  )
}
