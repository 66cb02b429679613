import { useEffect } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { clearWebStorage, noteSignInFailed, storedRefreshToken, useAuthStore } from '#renderer/session'

/**
 * Lets only somebody who is signed in stay: takes up a stored session, hands a sign-in code on to the
 * page that completes it, and sends everybody else to `authRedirect`, also when a session ends later.
 */
export const useSessionGuard = (authRedirect: string): { isAuthenticated: boolean } => {
  const isAuthenticated = useAuthStore((state) => state.isAuthenticated)
  const navigate = useNavigate()
  const [query] = useSearchParams()

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the session decides, not the route.
  useEffect(() => {
    if (isAuthenticated) return
    const code = query.get('code')
    const leave = async () => {
      if (storedRefreshToken()) {
        await useAuthStore.getState().getNewToken()
        if (useAuthStore.getState().isAuthenticated) return
        // A token that can't even be opened would hold the window here for good.
        clearWebStorage()
        noteSignInFailed()
      } else if (code) {
        return navigate(`../authcallback?code=${encodeURIComponent(code)}`, { replace: true })
      }
      await navigate(authRedirect, { replace: true })
    }
    void leave()
  }, [isAuthenticated])

  return { isAuthenticated }
}
