import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { MAIN_CONTENT_ID } from '#renderer/navigation'

/** By then the new page stands, and its height with it. */
const SETTLE_MS = 100

/** Every route begins at its top. */
export const ScrollToTopOnNavigate = () => {
  const location = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that counts
  useEffect(() => {
    const settled = setTimeout(() => {
      const main = document.getElementById(MAIN_CONTENT_ID)
      if (main) main.scrollTop = 0
      else window.scrollTo(0, 0)
    }, SETTLE_MS)
    return () => clearTimeout(settled)
  }, [location])
  return null
}
