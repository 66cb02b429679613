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

/** For code that runs between two renderings. */
const isOnlineRef = {
  get current() {
    return getOnLineStatus()
  },
}

export const useOnlineStatus = (): { isOnline: boolean; isOnlineRef: { readonly current: boolean } } => ({
  isOnline: useSyncExternalStore(followOnLineStatus, getOnLineStatus),
  isOnlineRef,
})
