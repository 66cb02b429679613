import { type MouseEvent, type TouchEvent, useEffect, useRef } from 'react'

interface Point {
  readonly clientX: number
  readonly clientY: number
}

/**
 * Lets something be moved along an edge; its place is a percentage of the window's height, or with
 * `isHorizontal` of its width. From `threshold` pixels on it was a movement, and the click that ends it
 * doesn't count.
 */
export const useVerticalDragPercent = (
  setPercent: (update: (percent: number) => number) => void,
  clamp: (percent: number) => number,
  threshold: number,
  { isHorizontal = false }: { isHorizontal?: boolean } = {},
) => {
  const drag = useRef<{ start: number; last: number } | null>(null)
  const hasMoved = useRef(false)
  const placeOf = ({ clientX, clientY }: Point) => (isHorizontal ? clientX : clientY)
  const move = useRef<(point: Point) => void>(() => {})
  useEffect(() => {
    move.current = (point) => {
      if (!drag.current) return
      const { start, last } = drag.current
      const place = placeOf(point)
      drag.current.last = place
      if (Math.abs(place - start) > threshold) hasMoved.current = true
      const length = isHorizontal ? window.innerWidth : window.innerHeight
      setPercent((percent) => clamp(percent + ((place - last) / length) * 100))
    }
  })

  useEffect(() => {
    const onMouseMove = (event: globalThis.MouseEvent) => move.current(event)
    const onMouseUp = () => {
      drag.current = null
    }
    const onTouchMove = (event: globalThis.TouchEvent) => {
      const touch = event.touches[0]
      if (!drag.current || !touch || event.touches.length > 1) return
      move.current(touch)
      event.preventDefault()
    }
    const onTouchEnd = (event: globalThis.TouchEvent) => {
      // A finger that only tapped is to click.
      if (drag.current && hasMoved.current) event.preventDefault()
      drag.current = null
    }
    window.addEventListener('mousemove', onMouseMove)
    window.addEventListener('mouseup', onMouseUp)
    window.addEventListener('touchmove', onTouchMove, { passive: false })
    window.addEventListener('touchend', onTouchEnd, { passive: false })
    return () => {
      window.removeEventListener('mousemove', onMouseMove)
      window.removeEventListener('mouseup', onMouseUp)
      window.removeEventListener('touchmove', onTouchMove)
      window.removeEventListener('touchend', onTouchEnd)
    }
  }, [])

  const start = (point: Point) => {
    drag.current = { start: placeOf(point), last: placeOf(point) }
    hasMoved.current = false
  }
  return {
    onMouseDown: (event: MouseEvent) => {
      start(event)
      event.preventDefault()
    },
    onTouchStart: ({ touches }: TouchEvent) => {
      if (touches[0] && touches.length === 1) start(touches[0])
    },
    shouldSuppressClick: () => hasMoved.current,
  }
}
