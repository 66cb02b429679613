/**
 * Loads the window anew at a route: nothing of an ended session survives in memory, nor can an answer
 * that was still on its way bring something of it back.
 */
export const startOver = (route: string): void => {
  // Not over the router, which would show that page for a moment before.
  window.history.replaceState(null, '', `#${route}`)
  window.location.reload()
}
