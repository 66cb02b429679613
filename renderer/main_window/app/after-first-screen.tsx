import { type ReactNode, useEffect, useState } from 'react'
import { loadIcons } from '#renderer/design-system/icons'

const LATEST_MS = 3000

/** For what nobody sees: it starts once the window has nothing better to do. */
export const AfterFirstScreen = ({ children }: { children: ReactNode }) => {
  const [isDue, setIsDue] = useState(false)
  useEffect(() => {
    const begin = () => {
      setIsDue(true)
      // The next page will want them.
      void loadIcons()
    }
    const request = requestIdleCallback(begin, { timeout: LATEST_MS })
    return () => cancelIdleCallback(request)
  }, [])
  return isDue && children
}
