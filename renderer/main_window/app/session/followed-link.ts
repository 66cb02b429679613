const KEY = 'followedLink'

/**
 * Whoever comes to Norvanta by a link to somebody's app controls has to sign in first, and would have lost it
 * by then. Session storage lasts through the way to the sign-in pages.
 */
export const keepFollowedLink = (route: string): void => {
  if (route.startsWith('/profileshare/')) sessionStorage.setItem(KEY, route)
}

export const takeFollowedLink = (): string | null => {
  const route = sessionStorage.getItem(KEY)
  sessionStorage.removeItem(KEY)
  return route
}
