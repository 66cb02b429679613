import { type RefObject, useLayoutEffect } from 'react'
import { useTheme } from 'styled-components'

/**
 * Centres the element at this point of the panel's edge, in percent of the edge's length, as far as the
 * window has room for it. Its size changes with what it shows.
 */
export const useEdgeOffset = (element: RefObject<HTMLElement | null>, percent: number): void => {
  const { panelOrientation } = useTheme()
  useLayoutEffect(() => {
    const placed = element.current
    if (!placed) return
    const isVertical = panelOrientation === 'vertical'
    const place = () => {
      const [length, room] = isVertical
        ? [placed.offsetHeight, window.innerHeight]
        : [placed.offsetWidth, window.innerWidth]
      const start = Math.max(0, Math.min((percent / 100) * room - length / 2, room - length))
      placed.style.top = isVertical ? `${start}px` : ''
      placed.style.left = isVertical ? '' : `${start}px`
    }
    place()
    const sizes = new ResizeObserver(place)
    sizes.observe(placed)
    window.addEventListener('resize', place)
    return () => {
      sizes.disconnect()
      window.removeEventListener('resize', place)
    }
  }, [element, percent, panelOrientation])
}
