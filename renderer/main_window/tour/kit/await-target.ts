const LOOK_INTERVAL_MS = 200
/** So often a page with nothing else to do may be looked at in vain: parts of it load when they are visited. */
const MAX_LOOKS = 20
/** The longest wait for a busy page before it is looked at all the same. */
const MAX_BUSY_MS = 1500

/**
 * Tells whether the page has what a step is about, as soon as that is certain. A slow computer gets more time, since
 * only a page at rest counts as one without it. Returns the function that ends the wait.
 */
export const awaitTarget = (selector: string, tell: (isThere: boolean) => void): (() => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  let request = 0
  let looks = 0
  const look = () => {
    if (document.querySelector(selector)) return tell(true)
    looks++
    if (looks === MAX_LOOKS) return tell(false)
    timer = setTimeout(() => {
      request = requestIdleCallback(look, { timeout: MAX_BUSY_MS })
    }, LOOK_INTERVAL_MS)
  }
  look()
  return () => {
    clearTimeout(timer)
    cancelIdleCallback(request)
  }
}
