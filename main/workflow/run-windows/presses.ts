import type { OutputDeviceService } from '#main/control/output'
import { OwnInput, type PressWatch } from '#main/control/shortcuts'
import { subscribe } from '#shared/events/main'
import type { Clock } from '#shared/lib'

interface PressesParts {
  readonly clock: Clock
  readonly keyWatch: PressWatch
  readonly outputs: Pick<OutputDeviceService, 'followActs'>
  /** For how long nobody has used keyboard and mouse, in whole seconds. What we press counts, too. */
  readonly idleSeconds: () => number
}

/** Far more than somebody presses while a program opens. */
const REMEMBERED = 500

/**
 * When people press keys and buttons, also by their voice. What the assistant presses doesn't count, and neither does
 * where the pointer goes: many steer it with their head, and never hold it still.
 */
export class Presses {
  readonly #parts: PressesParts
  readonly #own: OwnInput
  #times: readonly number[] = []
  #runs = 0
  #isHeard = true

  constructor(parts: PressesParts) {
    this.#parts = parts
    this.#own = new OwnInput(parts.clock)
    subscribe('commandRan', () => this.#note())
  }

  /** Listens until the run is over: the system has to wait for it with each key. */
  follow(run: AbortSignal): void {
    const { keyWatch, outputs } = this.#parts
    const owner = `assistant ${++this.#runs}`
    this.#isHeard = keyWatch.acquireGlobalInputHook(owner)
    const hear = () => {
      if (!this.#own.isHeard) this.#note()
    }
    const ends = [
      keyWatch.onInput({ keyDown: hear, keyUp: () => undefined, mouseDown: hear }),
      outputs.followActs({
        personActs: (_act, done) => {
          this.#note()
          void done.then(() => this.#note())
        },
        assistantActs: (done) => this.#own.during(done),
      }),
      () => keyWatch.releaseGlobalInputHook(owner),
    ]
    run.addEventListener('abort', () => ends.forEach((end) => void end()), { once: true })
  }

  /** The last one, or the latest moment at which there may have been one. */
  get latest(): number {
    return this.#isHeard ? (this.#times.at(-1) ?? Number.NEGATIVE_INFINITY) : this.#touchedBy
  }

  /** Whether there may have been one between two moments. */
  hasAny(after: number, until: number): boolean {
    return this.#isHeard ? this.#times.some((at) => at > after && at <= until) : this.#touchedBy > after
  }

  /** For how long nobody has touched anything at all. */
  get stillMs(): number {
    return this.#parts.idleSeconds() * 1000
  }

  get #touchedBy(): number {
    return this.#parts.clock.now() - this.stillMs
  }

  #note(): void {
    this.#times = [...this.#times.slice(1 - REMEMBERED), this.#parts.clock.now()]
  }
}
