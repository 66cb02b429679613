import type { RouteObject } from 'react-router'

/**
 * Fetches the pages that these routes fetch when they are first shown: on a busy machine that takes longer than a
 * test waits for what it looks for.
 */
export const loadPages = async (routes: readonly RouteObject[]): Promise<void> => {
  for (const { lazy, children = [] } of routes) {
    if (typeof lazy === 'function') await lazy()
    await loadPages(children)
  }
}
