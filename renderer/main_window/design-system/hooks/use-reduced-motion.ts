import { useSyncExternalStore } from 'react'

const preference = () => window.matchMedia('(prefers-reduced-motion: reduce)')

const follow = (changed: () => void) => {
  const query = preference()
  query.addEventListener('change', changed)
  return () => query.removeEventListener('change', changed)
}

/** Whether the system asks for less motion, for what its media query can't decide in a style. */
export const useReducedMotion = (): boolean => useSyncExternalStore(follow, () => preference().matches)
