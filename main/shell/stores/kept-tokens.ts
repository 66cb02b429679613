import { rm } from 'node:fs/promises'
import { createLogger, JsonFile } from '#main/node'
import type { KeptTokens, LastSession } from '#shared/ipc'
import { type Clock, initializeQueue, isRecord, systemClock } from '#shared/lib'

const logger = createLogger('[KeptTokens]:')
const NEXT_TRY_MS = 60_000
/** Stands in the file after a sign-out. */
const ENDED = { isEnded: true }

const isKeptTokens = (value: unknown): value is KeptTokens =>
  isRecord(value) && typeof value.refreshToken === 'string' && typeof value.expiration === 'string'

const sessionIn = (stored: unknown): LastSession => {
  if (isKeptTokens(stored)) return stored
  return isRecord(stored) && stored.isEnded === true ? 'ended' : null
}

/**
 * A second copy of the tokens that windows keep in their storage. The browser may empty that after the disk was full,
 * and writes it only after seconds: when Norvanta is killed by then, a sign-out or new tokens would be lost.
 */
export class KeptTokensFile {
  readonly #file: JsonFile
  readonly #clock: Clock
  readonly #queue = initializeQueue()
  /** Undefined until a window of this run has brought some, or has ended the session. */
  #tokens: KeptTokens | null | undefined
  #cancelNextTry = () => {}

  constructor(path: string, clock: Clock = systemClock) {
    this.#file = new JsonFile(path)
    this.#clock = clock
  }

  /** What the run before has left. Once a window of this one has told more, their storage is right. */
  async read(): Promise<LastSession> {
    const stored = await this.#file.read().catch((error: unknown) => {
      logger.error('The copy of the tokens can’t be read:', error)
    })
    return this.#tokens === undefined ? sessionIn(stored) : null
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
      await this.#queue.run(async () => {
        if (this.#tokens) return this.#file.write(this.#tokens)
        // That needs no room on the disk.
        await rm(this.#file.path, { force: true, maxRetries: 5, recursive: true })
        return this.#file.write(ENDED)
      })
    } catch (error) {
      logger.error('The copy of the tokens could not be changed:', error)
      this.#cancelNextTry = this.#clock.after(NEXT_TRY_MS, () => void this.#save())
    }
  }
}
