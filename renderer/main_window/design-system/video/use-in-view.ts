import { useEffect, useRef, useState } from 'react'

/** Whether an element has ever come near the visible area, looked for while `isWatching`. */
export const useInView = (isWatching: boolean) => {
  const ref = useRef<HTMLDivElement>(null)
  const [isInView, setIsInView] = useState(() => !('IntersectionObserver' in window))
  const isDone = !isWatching || isInView

  useEffect(() => {
    if (isDone || !ref.current) return
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) setIsInView(true)
      },
      // The second margin is for pages that scroll within the window.
      { threshold: 0.05, rootMargin: '100px', scrollMargin: '100px' },
    )
    observer.observe(ref.current)
    return () => observer.disconnect()
  }, [isDone])
  return { ref, isInView }
}
