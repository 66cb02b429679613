import { use, useCallback } from 'react'
import { matchRoutes, UNSAFE_DataRouterContext as Router } from 'react-router'

/**
 * Tells whether a route is a dialog, below which the page stays as it is. The page needn't fade then, and must not:
 * until it has, which takes a slow computer seconds, the dialog would hear neither presses nor the wheel.
 */
export const useOpensDialog = (): ((path: string) => boolean) => {
  const routes = use(Router)?.router.routes
  return useCallback(
    (path) => matchRoutes([...(routes ?? [])], path)?.some(({ route }) => route.handle?.isDialog) ?? false,
    [routes],
  )
}
