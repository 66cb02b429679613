import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { AutomateHttpError } from '../server/index.ts'

const MOST_KEPT = 100

const keyOf = (body: unknown): string => createHash('sha256').update(JSON.stringify(body)).digest('base64')

/**
 * Requests whose run has begun. Clients repeat a request by themselves when an answer takes long; what is done on
 * the person's desktop must be done once.
 */
export class Repeats {
  /** Whether the run is over, by the request that has started it. */
  readonly #begun = new Map<string, () => boolean>()

  note(body: unknown, isOver: () => boolean): void {
    const key = keyOf(body)
    // The newest stand last.
    this.#begun.delete(key)
    this.#begun.set(key, isOver)
    for (const oldest of [...this.#begun.keys()].slice(0, -MOST_KEPT)) this.#begun.delete(oldest)
  }

  /** Refuses what a client repeats by itself. A program that asks for the same again later wants another run. */
  refuse({ headers }: IncomingMessage, body: unknown): void {
    const key = keyOf(body)
    const isOver = this.#begun.get(key)
    if (!isOver) return
    if (!(Number(headers['x-stainless-retry-count']) > 0)) {
      if (isOver()) this.#begun.delete(key)
      return
    }
    const message =
      'This request has already started a run, which is not started again. Use stream for long runs.'
    throw new AutomateHttpError(409, message, 'conflict', { 'x-should-retry': 'false' })
  }
}
