import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'

/** The keys reach it when there is more than it shows, and only then. */
export const ScrollArea = (props: ComponentProps<'div'>) => {
  const area = useRef<HTMLDivElement>(null)
  const [isScrollable, setIsScrollable] = useState(false)

  useLayoutEffect(() => {
    const element = area.current
    if (!element) return
    const observer = new ResizeObserver(() => setIsScrollable(element.scrollHeight > element.clientHeight))
    for (const box of [element, ...element.children]) observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return <div {...props} ref={area} tabIndex={isScrollable ? 0 : undefined} />
}
