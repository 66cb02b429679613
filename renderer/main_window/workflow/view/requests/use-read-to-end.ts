import { useCallback, useRef, useState } from 'react'

/** Positions are rounded where the window is zoomed. */
const TOLERANCE = 2
/** Pixels that stay in sight when the text moves on, so that nobody loses their place. */
const KEPT = 32

const isRead = ([area, depth]: readonly [HTMLElement, number]): boolean =>
  depth + TOLERANCE >= area.scrollHeight

/** Follows whether the ends of long texts have been in sight. Each area that shows one is given to `watch`. */
export const useReadToEnd = () => {
  /** How far down each of them has been seen. */
  const seen = useRef(new Map<HTMLElement, number>())
  const [hasRest, setHasRest] = useState(false)

  const look = useCallback((area: HTMLElement) => {
    const depth = area.scrollTop + area.clientHeight
    seen.current.set(area, Math.max(seen.current.get(area) ?? 0, depth))
    setHasRest(![...seen.current].every(isRead))
  }, [])
  const watch = useCallback(
    (area: HTMLElement) => {
      const lookAgain = () => look(area)
      lookAgain()
      area.addEventListener('scroll', lookAgain)
      const observer = new ResizeObserver(lookAgain)
      for (const box of [area, ...area.children]) observer.observe(box)
      return () => {
        area.removeEventListener('scroll', lookAgain)
        observer.disconnect()
        seen.current.delete(area)
      }
    },
    [look],
  )
  /** Brings the next piece into sight. */
  const readOn = () => {
    const [area, depth = 0] = [...seen.current].find((one) => !isRead(one)) ?? []
    if (!area) return
    area.scrollTo({ top: depth - KEPT })
    area.scrollIntoView({ block: 'nearest' })
    look(area)
  }
  return { hasRest, watch, readOn }
}
