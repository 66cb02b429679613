/** The main process gives up on an outside page after 20 s and brings the window back. */
export const EXTERNAL_NAVIGATION_LASTS_MS = 25_000

let leavingSince = Number.NEGATIVE_INFINITY

/** The window is about to leave for the sign-in site; a change of route now would call it back. */
export const markExternalNavigationPending = (): void => {
  leavingSince = performance.now()
  // Going back from the site can bring this very page back, as it was.
  window.addEventListener(
    'pageshow',
    () => {
      leavingSince = Number.NEGATIVE_INFINITY
    },
    { once: true },
  )
}

export const shouldBlockRouterNavigation = (): boolean =>
  performance.now() - leavingSince < EXTERNAL_NAVIGATION_LASTS_MS || window.location.href === 'about:blank'
