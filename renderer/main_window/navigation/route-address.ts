/** The part of an address that opens a window on a route. */
export const getRoute = (path: string): string => `#${path}`

/** The query of the current route; without one, the page's own. */
export const getSearchParams = (): string => {
  const { pathname, hash, search } = window.location
  const isRoutedByHash = pathname.includes('index.html') || hash.length > 5
  const start = hash.indexOf('?')
  return (isRoutedByHash && start >= 0 && hash.slice(start)) || search
}

/** The panel's page for one device. Whoever opens it from another window keeps the keyboard there. */
export const panelRoute = (deviceId: string): string =>
  `/overlay/devices/${deviceId}/panel?refocusMain=true&noToolbar=true`
