import { useEffect } from 'react'
import { getOnLineStatus, useOnlineStatus } from '#renderer/design-system/hooks'
import { clearWebStorage, startOver, storedRefreshToken, tellLanding, useAuthStore } from '#renderer/session'
import { publish } from '#shared/events'

const SETTLE_MS = 500

const renewOrStartOver = async () => {
  const { resultType } = await useAuthStore.getState().getNewToken()
  if (['Ok', 'Offline', 'NoResponse'].includes(resultType)) return
  clearWebStorage()
  tellLanding('refused')
  startOver('/')
}

const reconnect = async () => {
  if (getOnLineStatus() && storedRefreshToken()) {
    console.info('Trying to refresh token...')
    await renewOrStartOver()
    return
  }
  console.info('Initializing from storage...')
  const { initializeFromStorage, logout } = useAuthStore.getState()
  if (initializeFromStorage()) return
  console.warn('Failed to initialize. Logging out...')
  logout(false)
}

const hasExpired = () => useAuthStore.getState().expirationDate.getTime() < Date.now()

/** Brings the session up to date when the window comes back online; it draws nothing. */
export const AuthLifecycle = () => {
  const { isOnline } = useOnlineStatus()

  useEffect(() => {
    const { isInitialized, isAuthenticated, isLoading } = useAuthStore.getState()
    if (!isInitialized || !isAuthenticated || !isOnline) return

    let timer: ReturnType<typeof setTimeout> | undefined
    if (hasExpired() && !isLoading) {
      console.info('Token expired, trying to refresh...')
      timer = setTimeout(() => {
        // The reconnection below may have renewed it by now.
        if (!hasExpired()) return
        console.info('handle reconnection try token refresh')
        void renewOrStartOver()
      }, SETTLE_MS)
    }
    console.info('Reconnecting...')
    void reconnect()
    publish('force-reconnect')
    return () => clearTimeout(timer)
  }, [isOnline])

  return null
}
