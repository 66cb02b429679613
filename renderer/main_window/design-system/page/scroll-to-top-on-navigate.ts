import { useEffect, useMemo } from 'react'
import { useLocation } from 'react-router'
import { MAIN_CONTENT_ID, useVisitMemory } from '#renderer/navigation'

/** By then the new page stands, and its height with it. */
const SETTLE_MS = 100
/** What a page shows may come after it. */
const FRAMES_TO_WAIT = 180

const readTitle = () => {
  const element = document.querySelector(`#${MAIN_CONTENT_ID} h1`)
  return { element, text: element?.textContent }
}

/**
 * Scrolls down to a place as soon as the page is long enough, and stays there while it still changes. The person may
 * scroll meanwhile: then it ends, and gives true.
 */
const scrollBackTo = async (place: number, main: HTMLElement, signal: AbortSignal): Promise<boolean> => {
  main.scrollTop = place
  if (place === 0) return false
  // The browser would follow what comes in above, and each way back would end a little lower.
  main.style.overflowAnchor = 'none'
  try {
    for (let framesLeft = FRAMES_TO_WAIT; framesLeft > 0; framesLeft--) {
      if (main.scrollTop < place - 1) main.scrollTop = place
      const reached = main.scrollTop
      await new Promise(requestAnimationFrame)
      if (signal.aborted) return false
      if (main.scrollTop !== reached) return true
    }
    return false
  } finally {
    main.style.overflowAnchor = ''
  }
}

/** Every route begins at its top, and is where it was for whoever comes back to it. */
export const ScrollToTopOnNavigate = () => {
  const location = useLocation()
  const memory = useVisitMemory()
  // While the next page is made, the one before still stands.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that counts
  const before = useMemo(readTitle, [location])
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that counts
  useEffect(() => {
    const left = new AbortController()
    const { signal } = left
    const settle = async () => {
      const main = document.getElementById(MAIN_CONTENT_ID)
      if (!main) {
        window.scrollTo(0, 0)
        return
      }
      const now = readTitle()
      // A dialog with an address of its own leaves the page below it as it is.
      const isSamePage = now.element && now.element === before.element && now.text === before.text
      const note = () => void memory?.set('scroll', main.scrollTop)
      if (!isSamePage && (await scrollBackTo(Number(memory?.get('scroll') ?? 0), main, signal))) note()
      main.addEventListener('scroll', note, { passive: true, signal })
    }
    const settled = setTimeout(() => void settle(), SETTLE_MS)
    return () => {
      clearTimeout(settled)
      left.abort()
    }
  }, [location])
  return null
}
