import { useSyncExternalStore } from 'react'
import { invokeFromRenderer } from '#renderer/messaging'

/** As it was last told, so that every bar of the window has it from its first moment on. */
let zoomFactor = 1

const follow = (changed: () => void) => {
  const ask = async () => {
    // Without an answer it stays as it was.
    const factor = await invokeFromRenderer('shell-get-zoom-factor').catch(() => zoomFactor)
    if (factor === zoomFactor) return
    zoomFactor = factor
    changed()
  }
  void ask()
  // Zooming leaves less or more room to the page.
  window.addEventListener('resize', ask)
  return () => window.removeEventListener('resize', ask)
}

/** How much larger than usual the window shows its page. What has a fixed size on the screen divides by it. */
export const useZoomFactor = (): number => useSyncExternalStore(follow, () => zoomFactor)
