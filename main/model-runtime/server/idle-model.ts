import { createLogger } from '#main/node'
import { IdleReleaseTimer } from '#main/shell/workers'
import type { Clock } from '#shared/lib'
import type { LlamaServerManager } from './llama-server-manager.ts'

const logger = createLogger('[IdleModel]:')

/** Has the model work for people, from a process of its own. */
export interface ModelUser {
  /** Somebody waits for it, or it is getting ready for them. */
  readonly isBusy: boolean
  /** Ends its process. */
  rest(): Promise<unknown>
}

interface IdleModelParts {
  readonly server: Pick<LlamaServerManager, 'restListeners' | 'getPriority' | 'stop'>
  readonly users: readonly ModelUser[]
  /** The person wants the model ready at any time. */
  readonly isKeptReady: () => boolean
  readonly clock?: Clock
}

/** Gives the memory of the model back once nobody has needed it for a long time, unless it is to be kept ready. */
export class IdleModel {
  readonly #parts: IdleModelParts

  constructor(parts: IdleModelParts) {
    this.#parts = parts
    const { server, isKeptReady, clock } = parts
    const timer = new IdleReleaseTimer({
      release: () => void this.#release(),
      // It asks again later: the person may have changed their mind by then.
      isBusy: () => isKeptReady() || this.#isNeeded,
      clock,
    })
    server.restListeners.push(() => timer.schedule())
  }

  get #isNeeded(): boolean {
    const { server, users } = this.#parts
    return server.getPriority() === 'interactive' || users.some(({ isBusy }) => isBusy)
  }

  async #release(): Promise<void> {
    const { server, users } = this.#parts
    try {
      await Promise.all(users.map((user) => user.rest()))
      // Somebody may have asked for something since.
      if (!this.#isNeeded) await server.stop()
    } catch (error) {
      logger.error('The memory of the model could not be given back:', error)
    }
  }
}
