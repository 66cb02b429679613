/** Time, handed in wherever something waits, so that a test doesn't have to. */
export interface Clock {
  /**
   * Milliseconds, to measure how long something takes: setting the computer's clock doesn't move it. Other processes
   * can't compare them with theirs; what is told or stored needs `Date.now()`.
   */
  now(): number
  /** Calls back once after so many milliseconds; returns the function that prevents it. */
  after(milliseconds: number, callback: () => void): () => void
}

/** With a signal it fails as soon as that aborts, with its reason. */
export const wait = (clock: Clock, milliseconds: number, signal?: AbortSignal): Promise<void> =>
  new Promise((resolve, reject) => {
    const abort = () => {
      stopTimer()
      reject(signal?.reason)
    }
    const stopTimer = clock.after(milliseconds, () => {
      signal?.removeEventListener('abort', abort)
      resolve()
    })
    if (signal?.aborted) abort()
    else signal?.addEventListener('abort', abort, { once: true })
  })

/** A timer that is longer than this ends at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

export const systemClock: Clock = {
  now: () => performance.timeOrigin + performance.now(),
  after(milliseconds, callback) {
    const timer = setTimeout(callback, Math.min(milliseconds, LONGEST_TIMER_MS))
    return () => clearTimeout(timer)
  },
}
