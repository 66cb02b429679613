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
  readonly #begun = new Set<string>()

  note(body: unknown): void {
    this.#begun.add(keyOf(body))
    for (const oldest of [...this.#begun].slice(0, -MOST_KEPT)) this.#begun.delete(oldest)
  }

  refuse({ headers }: IncomingMessage, body: unknown): void {
    if (!(Number(headers['x-stainless-retry-count']) > 0) || !this.#begun.has(keyOf(body))) return
    const message =
      'This request has already started a run, which is not started again. Use stream for long runs.'
    throw new AutomateHttpError(409, message, 'conflict', { 'x-should-retry': 'false' })
  }
}
