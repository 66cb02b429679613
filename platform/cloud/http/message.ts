import type { IncomingHttpHeaders } from 'node:http'

export interface Request {
  readonly method: string
  readonly path: string
  readonly query: URLSearchParams
  readonly headers: IncomingHttpHeaders
  readonly body: Buffer
  /** The cloud's own origin, as the caller reached it. */
  readonly origin: string
}

export interface Reply {
  readonly status: number
  readonly headers?: Readonly<Record<string, string>>
  /** A large one comes piece by piece, and is begun only when somebody takes it. */
  readonly body?: string | Buffer | AsyncIterable<Uint8Array>
}

export const jsonReply = (status: number, value: unknown): Reply => ({
  status,
  // Answers carry tokens and personal data.
  headers: { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' },
  body: JSON.stringify(value),
})
