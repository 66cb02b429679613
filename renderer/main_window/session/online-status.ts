import { useSyncExternalStore } from 'react'

/** The browser's own idea of whether there is a network. */
export const getOnLineStatus = (): boolean => navigator.onLine ?? true

const followOnLineStatus = (onChange: () => void) => {
  window.addEventListener('online', onChange)
  window.addEventListener('offline', onChange)
  return () => {
    window.removeEventListener('online', onChange)
    window.removeEventListener('offline', onChange)
  }
}

export const useOnlineStatus = (): { isOnline: boolean } => ({
  isOnline: useSyncExternalStore(followOnLineStatus, getOnLineStatus),
})
