import type { Clock } from '#shared/lib'

const INTERVAL_MS = 10_000
/** Questions in a row that a worker may leave open: the computer may have slept during one of them. */
const PATIENCE = 2
const HURRY_MS = 3000

interface WatchedWorker {
  /** Asks the worker for a sign of life. */
  readonly ask: () => void
  readonly onHang: () => void
}

/** Notices a worker that still runs but does nothing any more. The keys that it holds would stay down. */
export class HangWatch {
  readonly #worker: WatchedWorker
  readonly #clock: Clock
  #openQuestions = 0
  #cancelLook: () => void = () => undefined

  constructor(worker: WatchedWorker, clock: Clock) {
    this.#worker = worker
    this.#clock = clock
  }

  start(): void {
    this.stop()
    this.#lookAfter(INTERVAL_MS)
  }

  stop(): void {
    this.#cancelLook()
    this.#openQuestions = 0
  }

  /** The worker has said anything at all. */
  heard(): void {
    this.#openQuestions = 0
  }

  /** Gives the worker little time: somebody wants everything to stop. */
  hurry(): void {
    this.#cancelLook()
    this.#openQuestions = PATIENCE
    this.#worker.ask()
    this.#lookAfter(HURRY_MS)
  }

  #lookAfter(delayMs: number): void {
    this.#cancelLook = this.#clock.after(delayMs, () => {
      if (this.#openQuestions >= PATIENCE) return this.#worker.onHang()
      this.#openQuestions++
      this.#worker.ask()
      this.#lookAfter(INTERVAL_MS)
    })
  }
}
