import { useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { focusTitle } from '#renderer/design-system/hooks'
import { VisuallyHidden } from '#renderer/design-system/type'

/** A page loads first, and then what it shows. */
const FRAMES_TO_WAIT = 180

/** The window has just opened: nothing has lost the focus yet. */
const FIRST_LOCATION = 'default'

/**
 * Tells the title of each page that opens to whoever can't see it. When the link to it is gone with the page before,
 * nothing has the focus. The title takes it then, and the Tab key goes on from there.
 */
export const NewPage = () => {
  const { pathname, key } = useLocation()
  const isFirst = useRef(false)
  isFirst.current = key === FIRST_LOCATION
  const shown = useRef<{ title: Element; text: string }>(null)
  const [told, setTold] = useState('')
  // biome-ignore lint/correctness/useExhaustiveDependencies: each address has its page
  useEffect(() => {
    let frame = 0
    const look = (framesLeft: number) => {
      const title = document.querySelector<HTMLElement>('main h1')
      const text = title?.textContent ?? ''
      const isNew = title !== null && (title !== shown.current?.title || text !== shown.current.text)
      // The page before stays until the next one has loaded, and for good when only a dialog has opened over it.
      if (!isNew && framesLeft > 0) {
        frame = requestAnimationFrame(() => look(framesLeft - 1))
        return
      }
      if (!title) return
      shown.current = { title, text }
      setTold(isNew ? text : '')
      if (isFirst.current || document.activeElement !== document.body) return
      focusTitle(title)
    }
    // A dialog that was closed first gives the focus back to what opened it.
    frame = requestAnimationFrame(() => look(FRAMES_TO_WAIT))
    return () => cancelAnimationFrame(frame)
  }, [pathname])
  return <VisuallyHidden role="status">{told}</VisuallyHidden>
}
