import { useEffect, useRef } from 'react'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { clearWebStorage, startOver, storedRefreshToken, tellLanding, useAuthStore } from '#renderer/session'
import { isFollowedLink, keepFollowedLink } from './followed-link.ts'
import { startWaiting, stopWaiting } from './waiting.ts'

/**
 * Lets only somebody who is signed in stay: takes up a stored session, hands a sign-in code on to the
 * page that completes it, and sends everybody else to `authRedirect`, also when a session ends later.
 */
export const useSessionGuard = (authRedirect: string): { isAuthenticated: boolean } => {
  const isAuthenticated = useAuthStore((state) => state.isAuthenticated)
  const wasAuthenticated = useRef(false)
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const { pathname, search } = useLocation()

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the session decides, not the route.
  useEffect(() => {
    if (isAuthenticated) {
      wasAuthenticated.current = true
      return
    }
    if (wasAuthenticated.current) return startOver('/login')
    // An invitation has a code, too, with which nobody can sign in.
    const code = isFollowedLink(pathname) ? null : query.get('code')
    const leave = async () => {
      if (storedRefreshToken()) {
        startWaiting()
        await useAuthStore.getState().getNewToken()
        if (useAuthStore.getState().isAuthenticated) return
        // A token that can't even be opened would hold the window here for good.
        clearWebStorage()
        tellLanding('refused')
      } else if (code) {
        return navigate(`../authcallback?${query}`, { replace: true })
      }
      stopWaiting()
      keepFollowedLink(pathname + search)
      await navigate(authRedirect, { replace: true })
    }
    void leave()
  }, [isAuthenticated])

  return { isAuthenticated }
}
