import { matchRoutes, type RouteObject } from 'react-router'
import { prepareCloud, storedRefreshToken } from '#renderer/session'

/** With nobody signed in, the start page would only lead on to the landing. */
export const skipStartPage = (): void => {
  const isStartPage = ['', '#/'].includes(window.location.hash)
  if (isStartPage && !storedRefreshToken()) window.history.replaceState(null, '', '#/login')
}

/** Loads what the address shows, so that the router has it when it draws for the first time. */
export const loadFirstPage = async (routes: RouteObject[]): Promise<void> => {
  if (storedRefreshToken()) void prepareCloud()
  const path = window.location.hash.slice(1).split('?', 1)[0] || '/'
  const loading = (matchRoutes(routes, path) ?? []).map(async ({ route }) => {
    if (typeof route.lazy === 'function') Object.assign(route, await route.lazy(), { lazy: undefined })
  })
  // What can't be loaded is the router's to tell, which tries once more.
  await Promise.allSettled(loading)
}
