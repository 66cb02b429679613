import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

interface ScrollAreaProps<Area> {
  ref: RefObject<Area | null>
  tabIndex: 0 | undefined
}

/** For what scrolls by itself: the keys reach it when there is more than it shows, and only then. */
export const useScrollArea = <Area extends HTMLElement>(): ScrollAreaProps<Area> => {
  const ref = useRef<Area>(null)
  const [isScrollable, setIsScrollable] = useState(false)

  useLayoutEffect(() => {
    const area = ref.current
    if (!area) return
    const observer = new ResizeObserver(() =>
      setIsScrollable(area.scrollHeight > area.clientHeight || area.scrollWidth > area.clientWidth),
    )
    for (const box of [area, ...area.children]) observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return { ref, tabIndex: isScrollable ? 0 : undefined }
}
