import { type Clock, systemClock } from '#shared/lib'

const IDLE_RELEASE_DELAY_MS = 600_000

interface IdleReleaseOptions {
  readonly release: () => void
  /** Whether something is being done, or is about to be. */
  readonly isBusy: () => boolean
  readonly delayMs?: number
  readonly clock?: Clock
}

/** Frees what takes a lot of memory once nobody has needed it for a long time. */
export class IdleReleaseTimer {
  readonly #options: IdleReleaseOptions
  #cancelTimer: (() => void) | null = null

  constructor(options: IdleReleaseOptions) {
    this.#options = options
  }

  get isScheduled(): boolean {
    return this.#cancelTimer !== null
  }

  /** Begins to wait, or waits the whole time again. */
  schedule(): void {
    const { release, isBusy, delayMs = IDLE_RELEASE_DELAY_MS, clock = systemClock } = this.#options
    this.cancel()
    this.#cancelTimer = clock.after(delayMs, () => {
      this.#cancelTimer = null
      if (isBusy()) this.schedule()
      else release()
    })
  }

  cancel(): void {
    this.#cancelTimer?.()
    this.#cancelTimer = null
  }
}
