import { createLogger, type JsonFile } from '#main/node'
import { subscribe } from '#shared/events/main'
import type { HandsFreeState } from '#shared/ipc'
import { type Clock, isRecord, systemClock } from '#shared/lib'

/** A page that is lost again by then may be lost by what it listens or watches with. */
const PROVEN_MS = 60_000
/** So long somebody takes for the next thing that they do without their hands. */
const USE_MS = 10_000
/** An update has started Norvanta again by then. Later, nobody expects a microphone to be on. */
const RESTART_MS = 600_000
const logger = createLogger('[HandsFreeMemory]:')

/**
 * How the panel listens and watches. It goes on so when its page was lost, or Norvanta was started again for an update:
 * whoever can only speak could never switch voice on.
 */
export class HandsFreeMemory {
  /** Null while there is no panel. */
  now: HandsFreeState | null = null
  readonly #file: Pick<JsonFile, 'readSync' | 'write'>
  readonly #clock: Clock
  #broughtBackAt = Number.NEGATIVE_INFINITY
  #usedAt = Number.NEGATIVE_INFINITY

  constructor(file: Pick<JsonFile, 'readSync' | 'write'>, clock: Clock = systemClock) {
    this.#file = file
    this.#clock = clock
    subscribe('speechHeard', () => this.noteUse())
  }

  noteUse(): void {
    this.#usedAt = this.#clock.now()
  }

  /** Whether somebody has just spoken to the computer, or pressed something with their face. */
  get isInUse(): boolean {
    return this.#clock.now() - this.#usedAt < USE_MS
  }

  /** For a new page of the panel; null when it is to begin as ever. */
  takeLast(): HandsFreeState | null {
    const last = this.now ?? this.#takeNote()
    const isUsed = last?.isListening || last?.isWatching
    if (!isUsed || this.#clock.now() - this.#broughtBackAt < PROVEN_MS) return null
    this.#broughtBackAt = this.#clock.now()
    return last
  }

  /** Settles once the next start of Norvanta can know it. */
  async keepForRestart(): Promise<void> {
    if (this.now) await this.#file.write({ at: this.#clock.now(), state: this.now })
  }

  #takeNote(): HandsFreeState | null {
    try {
      const note = this.#file.readSync()
      if (!isRecord(note) || !isRecord(note.state)) return null
      this.#file.write(null).catch((error: unknown) => logger.warn('The note could not be removed:', error))
      const isRecent = this.#clock.now() - Number(note.at) < RESTART_MS
      return isRecent ? (note.state as unknown as HandsFreeState) : null
    } catch (error) {
      logger.warn('The note could not be read:', error)
      return null
    }
  }
}
