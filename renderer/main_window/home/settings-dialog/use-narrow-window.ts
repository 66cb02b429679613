import { useSyncExternalStore } from 'react'

const NARROW = '(max-width: 767.98px)'

const subscribe = (changed: () => void) => {
  const query = window.matchMedia(NARROW)
  query.addEventListener('change', changed)
  return () => query.removeEventListener('change', changed)
}

/** Whether the dialog needs the whole window. */
export const useNarrowWindow = (): boolean =>
  useSyncExternalStore(subscribe, () => window.matchMedia(NARROW).matches)
