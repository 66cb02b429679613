import type { ServerResponse } from 'node:http'

const HEARTBEAT_MS = 10_000

/** Answers with events, one after the other, for as long as the program listens. */
export class SseStream {
  readonly #response: ServerResponse
  readonly #heartbeat: NodeJS.Timeout
  #isEnded = false

  constructor(response: ServerResponse, heartbeatMs = HEARTBEAT_MS) {
    this.#response = response
    response.writeHead(200, {
      'content-type': 'text/event-stream; charset=utf-8',
      'cache-control': 'no-store',
      connection: 'keep-alive',
      'x-accel-buffering': 'no',
    })
    response.flushHeaders()
    this.#heartbeat = setInterval(() => this.comment('keep-alive'), heartbeatMs)
    response.on('close', () => clearInterval(this.#heartbeat))
  }

  get closed(): boolean {
    return this.#isEnded || this.#response.destroyed || this.#response.writableFinished
  }

  /** Texts go as they are, everything else as JSON. */
  send(data: unknown, event?: string): void {
    const text = typeof data === 'string' ? data : JSON.stringify(data)
    this.#write(`${event ? `event: ${event}\n` : ''}data: ${text}\n\n`)
  }

  comment(text: string): void {
    this.#write(`: ${text}\n\n`)
  }

  end(): void {
    if (this.#isEnded) return
    this.#isEnded = true
    clearInterval(this.#heartbeat)
    this.#response.end()
  }

  #write(frame: string): void {
    if (!this.closed) this.#response.write(frame)
  }
}
