import { type RefObject, useLayoutEffect } from 'react'
import { useTheme } from 'styled-components'
import { MIDDLE } from '../store/index.ts'

/** The open panel scrolls before it moves, as long as this part of the screen is left for it. */
const ROOM_SHARE = 0.6
/** At a side of the screen answers have room below the panel: it opens no lower than this. */
const LOWEST_START = 0.1
/** Above it stand the buttons that close and minimise a window which fills the screen. */
const TITLE_BAR = 32

/**
 * Centres the element at this point of the panel's edge, in percent of the edge's length, as far as the
 * window has room for it. Unless somebody has dragged it, the panel opens near the top of its side. It then stays
 * there while its size changes with what it shows, so that nothing moves away below the pointer. Longer contents
 * scroll, and only where little room is left they push it.
 */
export const useEdgeOffset = (
  element: RefObject<HTMLElement | null>,
  percent: number,
  isOpen: boolean,
): void => {
  const { panelOrientation } = useTheme()
  useLayoutEffect(() => {
    const placed = element.current
    if (!placed) return
    const isVertical = panelOrientation === 'vertical'
    let start: number | undefined
    const place = () => {
      const [length, room] = isVertical
        ? [placed.offsetHeight, window.innerHeight]
        : [placed.offsetWidth, window.innerWidth]
      const centred = (percent / 100) * room - length / 2
      const isHigh = isOpen && isVertical
      const wanted = isHigh && percent === MIDDLE ? Math.min(centred, LOWEST_START * room) : centred
      start = Math.max(isHigh ? TITLE_BAR : 0, Math.min(isOpen ? (start ?? wanted) : wanted, room - length))
      placed.style.top = isVertical ? `${start}px` : ''
      placed.style.left = isVertical ? '' : `${start}px`
      const height = isVertical && isOpen ? Math.max(room - start, ROOM_SHARE * room) : window.innerHeight
      placed.style.setProperty('--panel-room', `${height}px`)
    }
    place()
    const sizes = new ResizeObserver(place)
    sizes.observe(placed)
    window.addEventListener('resize', place)
    return () => {
      sizes.disconnect()
      window.removeEventListener('resize', place)
    }
  }, [element, percent, panelOrientation, isOpen])
}
