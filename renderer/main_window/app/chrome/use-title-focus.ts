import { useEffect, useRef } from 'react'
import { useLocation } from 'react-router'

/** A page loads first, and then what it shows. */
const FRAMES_TO_WAIT = 180

/**
 * When the link to a page is gone with the page before, nothing has the focus. The new title takes it then: it is
 * read out, and the Tab key goes on from there.
 */
export const useTitleFocus = (): void => {
  const { pathname } = useLocation()
  const shown = useRef(pathname)
  useEffect(() => {
    if (shown.current === pathname) return
    shown.current = pathname
    let frame = 0
    const look = (framesLeft: number) => {
      if (document.activeElement !== document.body) return
      const title = document.querySelector<HTMLElement>('main h1')
      if (title) {
        title.tabIndex = -1
        title.style.outline = 'none'
        title.focus({ preventScroll: true })
      } else if (framesLeft > 0) frame = requestAnimationFrame(() => look(framesLeft - 1))
    }
    // A dialog that was closed first gives the focus back to what opened it.
    frame = requestAnimationFrame(() => look(FRAMES_TO_WAIT))
    return () => cancelAnimationFrame(frame)
  }, [pathname])
}
