import { useEffect } from 'react'
import { useAuthStore, useNotificationStore } from '#renderer/session'

const EVERY_MS = 1_800_000

/** Asks now and then for what was posted since; the first time is part of the account's data. */
export const useNotificationPolling = (): void => {
  const isSignedIn = useAuthStore((state) => state.isAuthenticated)
  useEffect(() => {
    if (!isSignedIn) return
    const timer = setInterval(() => void useNotificationStore.getState().initializeFromRemote(), EVERY_MS)
    return () => clearInterval(timer)
  }, [isSignedIn])
}
