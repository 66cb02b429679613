import { useEffect } from 'react'
import { useAuthStore } from '#renderer/session'

/** An access token lives half an hour. */
const RENEW_EVERY_MS = 1_500_000

/** Renews the tokens for as long as it is mounted; it draws nothing. */
export const TokenRefresher = () => {
  useEffect(() => {
    const timer = setInterval(() => {
      const { isLoading, getNewToken } = useAuthStore.getState()
      if (!isLoading) void getNewToken()
    }, RENEW_EVERY_MS)
    return () => clearInterval(timer)
  }, [])
  return null
}
