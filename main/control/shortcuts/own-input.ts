import type { Clock } from '#shared/lib'

/** The input hook tells of a key a moment after it was pressed. */
const ECHO_MS = 150

/**
 * Norvanta's own keys and clicks come back through the input hook, as if the person had pressed them. This tells for
 * how long they do.
 */
export class OwnInput {
  readonly #clock: Clock
  #acts = 0
  #endedAt = Number.NEGATIVE_INFINITY

  constructor(clock: Clock) {
    this.#clock = clock
  }

  get isHeard(): boolean {
    return this.#acts > 0 || this.#clock.now() - this.#endedAt < ECHO_MS
  }

  during(act: Promise<unknown>): void {
    this.#acts++
    void act.then(() => {
      this.#acts--
      this.#endedAt = this.#clock.now()
    })
  }
}
