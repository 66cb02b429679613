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

/** Scrolls down to a place as soon as the page is long enough, unless the person scrolls meanwhile. */
const scrollBackTo = (place: number, main: HTMLElement, onReached: () => void): (() => void) => {
  let frame = 0
  const scroll = (framesLeft: number) => {
    main.scrollTop = place
    const reached = main.scrollTop
    const goOn = () => (main.scrollTop === reached ? scroll(framesLeft - 1) : onReached())
    if (reached < place - 1 && framesLeft > 0) frame = requestAnimationFrame(goOn)
    else onReached()
  }
  scroll(FRAMES_TO_WAIT)
  return () => cancelAnimationFrame(frame)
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
    let stop: () => void = () => undefined
    const follow = (main: HTMLElement) => {
      const note = () => void memory?.set('scroll', main.scrollTop)
      main.addEventListener('scroll', note, { passive: true })
      stop = () => main.removeEventListener('scroll', note)
    }
    const settled = setTimeout(() => {
      const main = document.getElementById(MAIN_CONTENT_ID)
      if (!main) {
        window.scrollTo(0, 0)
        return
      }
      const now = readTitle()
      // A dialog with an address of its own leaves the page below it as it is.
      if (now.element && now.element === before.element && now.text === before.text) follow(main)
      else stop = scrollBackTo(Number(memory?.get('scroll') ?? 0), main, () => follow(main))
    }, SETTLE_MS)
    return () => {
      clearTimeout(settled)
      stop()
    }
  }, [location])
  return null
}
