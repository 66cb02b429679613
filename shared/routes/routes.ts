import { INVITATION_PATH } from '#shared/cloud'

/** Never reached: it only shows where a route leads. */
const placeholder = 'https://app.invalid'
/** Routes that windows of their own show: in the main window they would leave no way back. */
const otherWindows = ['/overlay', '/command-feed', '/browser-window']

/** Whether the router finds one of these pages for the route, or a page below it. */
const leadsTo = (pages: readonly string[], route: string): boolean => {
  const path = decodeURIComponent(route.replace(/[?#].*$/s, ''))
    .replace(/\/+/g, '/')
    .toLowerCase()
  return pages.some((page) => `${path}/`.startsWith(`${page}/`))
}

/** Whether the main window has a page for a route; links come from any web page. */
export const isForMainWindow = (route: string): boolean => {
  try {
    return !leadsTo(otherWindows, route)
  } catch {
    return false
  }
}

/**
 * Whether a link in a text of others may open the route. Invitations come by mail, and whoever presses "Holiday plan"
 * doesn't want to be asked whether they join somebody.
 */
export const mayTextLeadTo = (route: string): boolean => {
  if (!URL.canParse(route, placeholder)) return false
  const { origin, pathname } = new URL(route, placeholder)
  return origin === placeholder && isForMainWindow(pathname) && !leadsTo([INVITATION_PATH], pathname)
}
