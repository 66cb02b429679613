const KEY = 'followedLink'

/** Links that people get from others: to somebody's app controls, and to an organization that invites them. */
export const isFollowedLink = (route: string): boolean => /^\/(profileshare\/|org-invite\b)/.test(route)

/**
 * Whoever comes to Norvanta by such a link has to sign in first, and would have lost it by then. Session storage
 * lasts through the way to the sign-in pages.
 */
export const keepFollowedLink = (route: string): void => {
  if (isFollowedLink(route)) sessionStorage.setItem(KEY, route)
}

export const takeFollowedLink = (): string | null => {
  const route = sessionStorage.getItem(KEY)
  sessionStorage.removeItem(KEY)
  return route
}
