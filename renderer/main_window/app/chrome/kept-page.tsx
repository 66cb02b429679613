import { type ReactNode, use, useRef } from 'react'
import { UNSAFE_LocationContext as Place, UNSAFE_DataRouterStateContext as RouterState } from 'react-router'

/**
 * A page that may stay below a dialog with an address of its own. Its way, its links and what it was opened with go by
 * the address, so it keeps the one at which it was opened.
 */
export const KeptPage = ({ isCovered, children }: { isCovered: boolean; children: ReactNode }) => {
  const place = use(Place)
  const state = use(RouterState)
  const own = useRef({ place, state })
  if (!isCovered) own.current = { place, state }
  const { location, matches } = own.current.state ?? {}
  return (
    <Place value={own.current.place}>
      <RouterState
        value={isCovered && state && location && matches ? { ...state, location, matches } : state}
      >
        {children}
      </RouterState>
    </Place>
  )
}
