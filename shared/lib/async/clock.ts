/** Time, handed in wherever something waits, so that a test doesn't have to. */
export interface Clock {
  /** Milliseconds, to measure how long something takes: setting the computer's clock doesn't move it. */
  now(): number
  /** Calls back once after so many milliseconds; returns the function that prevents it. */
  after(milliseconds: number, callback: () => void): () => void
}

export const wait = (clock: Clock, milliseconds: number): Promise<void> =>
  new Promise((resolve) => clock.after(milliseconds, resolve))

/** A timer that is longer than this ends at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

export const systemClock: Clock = {
  now: () => performance.timeOrigin + performance.now(),
  after(milliseconds, callback) {
    const timer = setTimeout(callback, Math.min(milliseconds, LONGEST_TIMER_MS))
    return () => clearTimeout(timer)
  },
}
