import { rm } from 'node:fs/promises'
import { createLogger, JsonFile } from '#main/node'
import type { KeptTokens } from '#shared/ipc'
import { type Clock, initializeQueue, isRecord, systemClock } from '#shared/lib'

const logger = createLogger('[KeptTokens]:')
const NEXT_TRY_MS = 60_000

const isKeptTokens = (value: unknown): value is KeptTokens =>
  isRecord(value) && typeof value.refreshToken === 'string' && typeof value.expiration === 'string'

/**
 * A second copy of the tokens that windows keep in their storage. The browser may empty that after the disk was full,
 * and nobody is to be signed out by it.
 */
export class KeptTokensFile {
  readonly #file: JsonFile
  readonly #clock: Clock
  readonly #queue = initializeQueue()
  /** Undefined until somebody asks for them or brings newer ones. */
  #tokens: KeptTokens | null | undefined
  #cancelNextTry = () => {}

  constructor(path: string, clock: Clock = systemClock) {
    this.#file = new JsonFile(path)
    this.#clock = clock
  }

  async read(): Promise<KeptTokens | null> {
    if (this.#tokens !== undefined) return this.#tokens
    const stored = await this.#file.read().catch((error: unknown) => {
      logger.error('The copy of the tokens can’t be read:', error)
    })
    if (this.#tokens === undefined) this.#tokens = isKeptTokens(stored) ? stored : null
    return this.#tokens
  }

  /** Null when the session has ended. */
  keep(tokens: KeptTokens | null): void {
    this.#tokens = tokens
    void this.#save()
  }

  /** Tries until it succeeds: only the newest tokens can be renewed, and none may outlive their session. */
  async #save(): Promise<void> {
    this.#cancelNextTry()
    try {
      await this.#queue.run(() =>
        this.#tokens
          ? this.#file.write(this.#tokens)
          : rm(this.#file.path, { force: true, maxRetries: 5, recursive: true }),
      )
    } catch (error) {
      logger.error('The copy of the tokens could not be changed:', error)
      this.#cancelNextTry = this.#clock.after(NEXT_TRY_MS, () => void this.#save())
    }
  }
}
