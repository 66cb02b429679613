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

/** The codes by which the input hook names Ctrl, Alt and the system's key, on both sides. Shift is for capitals. */
const shortcutKeys: ReadonlySet<number> = new Set([29, 3613, 56, 3640, 3675, 3676])
/** Far more than somebody presses while a program opens. */
const REMEMBERED = 500
/** For so long the system may take what we have pressed for something that somebody does now. */
const OWN_ECHO_MS = 1200

/**
 * When people press keys and buttons, also by their voice. What the assistant presses doesn't count, and neither does
 * where the pointer goes: many steer it with their head, and never hold it still.
 */
export class Presses {
  readonly #parts: PressesParts
  readonly #own: OwnInput
  readonly #listeners = new Set<(isClick: boolean) => void>()
  #times: readonly number[] = []
  #runs = 0
  #isHeard = true
  #actedAt = Number.NEGATIVE_INFINITY
  #movedAt = Number.NEGATIVE_INFINITY
  #spokeAt = Number.NEGATIVE_INFINITY
  /** When somebody last used keyboard or mouse, or moved the pointer. */
  #touchedAt = Number.NEGATIVE_INFINITY

  constructor(parts: PressesParts) {
    this.#parts = parts
    this.#own = new OwnInput(parts.clock)
    subscribe('commandRan', () => this.#noteMove())
    // Nothing opens by words that mean nothing to Norvanta, but somebody is there.
    subscribe('speechHeard', () => {
      this.#touchedAt = parts.clock.now()
      this.#spokeAt = this.#touchedAt
      this.#tell()
    })
  }

  /** Listens until the run is over: the system has to wait for it with each key. */
  follow(run: AbortSignal): void {
    const { clock, keyWatch, outputs } = this.#parts
    const owner = `assistant ${++this.#runs}`
    this.#isHeard = keyWatch.acquireGlobalInputHook(owner)
    this.#look()
    const held = new Set<number>()
    const ends = [
      keyWatch.onInput({
        keyDown: (code) => {
          if (shortcutKeys.has(code)) held.add(code)
          if (this.#own.isHeard) return
          if (held.size > 0) this.#noteMove()
          else this.#note()
        },
        keyUp: (code) => held.delete(code),
        mouseDown: () => {
          if (!this.#own.isHeard) this.#noteMove(true)
        },
      }),
      outputs.followActs({
        personActs: ({ type }, done) => {
          const note = () => (type === 'keys' ? this.#noteMove() : this.#note())
          note()
          void done.then(note)
        },
        assistantActs: (done) => {
          this.#look()
          this.#own.during(done)
          void done.then(() => {
            this.#actedAt = clock.now()
          })
        },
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

  /** The latest moment at which somebody may have gone elsewhere: who only writes stays where they are. */
  get latestMove(): number {
    return this.#isHeard ? this.#movedAt : this.#touchedBy
  }

  /** For how long nobody has given any input at all, nor said anything; 0 while that isn't known. */
  get stillMs(): number {
    if (!this.#isHeard) return 0
    this.#look()
    return this.#parts.clock.now() - Math.max(this.#touchedAt, this.latest)
  }

  /** For how long nobody has said anything. */
  get silentMs(): number {
    return this.#parts.clock.now() - this.#spokeAt
  }

  /** Tells at once of each press, and when somebody speaks; returns the function that ends it. */
  onSign(listener: (isClick: boolean) => void): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  get #touchedBy(): number {
    return this.#parts.clock.now() - this.#parts.idleSeconds() * 1000
  }

  #look(): void {
    const touchedBy = this.#touchedBy
    if (!this.#own.isHeard && touchedBy > this.#actedAt + OWN_ECHO_MS)
      this.#touchedAt = Math.max(this.#touchedAt, touchedBy)
  }

  #note(isClick = false): void {
    this.#times = [...this.#times.slice(1 - REMEMBERED), this.#parts.clock.now()]
    this.#tell(isClick)
  }

  #noteMove(isClick = false): void {
    this.#movedAt = this.#parts.clock.now()
    this.#note(isClick)
  }

  #tell(isClick = false): void {
    for (const listener of this.#listeners) listener(isClick)
  }
}
