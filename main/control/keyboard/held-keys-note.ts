import { createLogger, type JsonFile } from '#main/node'
import { initializeQueue } from '#shared/lib'

const logger = createLogger('[HeldKeysNote]:')

/**
 * Keeps on disk which keys are held. When the whole application is killed they stay down, for every program of
 * the computer, until the next start releases them.
 */
export class HeldKeysNote {
  readonly #file: Pick<JsonFile, 'readSync' | 'write'>
  readonly #writes = initializeQueue()
  #keys: readonly string[] = []

  constructor(file: Pick<JsonFile, 'readSync' | 'write'>) {
    this.#file = file
  }

  /** Returns the keys that the last run of the application left down. */
  read(): readonly string[] {
    try {
      const noted = this.#file.readSync()
      this.#keys = Array.isArray(noted) ? noted.filter((key) => typeof key === 'string') : []
    } catch (error) {
      logger.warn('The note of held keys could not be read:', error)
    }
    return this.#keys
  }

  /** Settles when the note on disk is up to date. */
  async update(keys: readonly string[]): Promise<void> {
    if (keys.join() !== this.#keys.join()) {
      this.#keys = keys
      // A write that has waited for others writes what is held by then.
      void this.#writes
        .run(() => this.#file.write(this.#keys))
        .catch((error: unknown) => {
          logger.warn('The note of held keys could not be written:', error)
        })
    }
    await this.#writes.run(async () => undefined)
  }
}
