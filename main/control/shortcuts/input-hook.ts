import { createLogger } from '#main/node'

const logger = createLogger('[GlobalInputHook]:')

interface Hook {
  start(): void
  stop(): void
}

/**
 * The one hook that hears every key and click of the computer. It runs while somebody needs it, since the
 * system has to wait for it with each of them.
 */
export class GlobalInputHook {
  readonly #loadHook: () => Hook
  readonly #owners = new Set<string>()
  #isRunning = false

  /** The hook is loaded when it is needed first. */
  constructor(loadHook: () => Hook) {
    this.#loadHook = loadHook
  }

  /** False when it can't run; its owner then has to do without. */
  acquireGlobalInputHook(owner: string): boolean {
    this.#owners.add(owner)
    if (this.#isRunning) return true
    try {
      this.#loadHook().start()
      this.#isRunning = true
    } catch (error) {
      this.#owners.delete(owner)
      logger.error(`failed to start for ${owner}`, error)
    }
    return this.#isRunning
  }

  releaseGlobalInputHook(owner: string): void {
    if (!this.#owners.delete(owner) || this.#owners.size > 0 || !this.#isRunning) return
    this.#isRunning = false
    try {
      this.#loadHook().stop()
    } catch (error) {
      logger.warn('error stopping', error)
    }
  }
}
