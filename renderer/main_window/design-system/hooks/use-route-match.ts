import { useLocation } from 'react-router'

/** The target of a link as a route from the top: an empty one is the start page. */
export const getCorrectedHref = (href: string): string => (href.startsWith('/') ? href : `/${href}`)

/** How the current route stands to a link's target. */
export const useRouteMatch = (href: string) => {
  const { pathname } = useLocation()
  const target = getCorrectedHref(href)
  return { startMatch: pathname.startsWith(target), exactMatch: pathname === target, getCorrectedHref }
}
