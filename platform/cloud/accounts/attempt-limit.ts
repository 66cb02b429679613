const FREE_ATTEMPTS = 5
const FIRST_PAUSE_MS = 30_000
const LONGEST_PAUSE_MS = 15 * 60_000
const FORGOTTEN_AFTER_MS = 60 * 60_000

interface Attempts {
  readonly count: number
  readonly lastAt: number
  readonly pausedUntil: number
}

/**
 * Slows down guessing: after a few wrong passwords in a row each further one costs a longer pause. The
 * longest stays short enough for the person whose account it is.
 */
export class AttemptLimit {
  readonly #clock: () => number
  readonly #attempts = new Map<string, Attempts>()

  constructor(clock: () => number) {
    this.#clock = clock
  }

  /**
   * Counts an attempt before its outcome is known, so that many at once are no way around the limit.
   * Returns how long to wait instead when there were too many, else 0.
   */
  begin(name: string): number {
    const now = this.#clock()
    for (const [other, { lastAt }] of this.#attempts)
      if (now - lastAt > FORGOTTEN_AFTER_MS) this.#attempts.delete(other)
    const before = this.#attempts.get(name)
    if (before && before.pausedUntil > now) return before.pausedUntil - now
    const count = (before?.count ?? 0) + 1
    const pause =
      count < FREE_ATTEMPTS ? 0 : Math.min(FIRST_PAUSE_MS * 2 ** (count - FREE_ATTEMPTS), LONGEST_PAUSE_MS)
    this.#attempts.set(name, { count, lastAt: now, pausedUntil: now + pause })
    return 0
  }

  succeeded(name: string): void {
    this.#attempts.delete(name)
  }
}
