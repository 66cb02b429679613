import type { Readable, Writable } from 'node:stream'

export type Fields = Record<string, unknown>
export interface BrowserEvent {
  readonly method: string
  readonly params: Fields
  readonly sessionId: string | undefined
}

/** What the browser said no to, as opposed to a connection that ended. */
export class BrowserRefusal extends Error {}
export class ConnectionEnded extends Error {}

interface Waiter {
  resolve(result: Fields): void
  reject(error: Error): void
}

interface Message {
  readonly id?: number
  readonly method?: string
  readonly params?: Fields
  readonly sessionId?: string
  readonly result?: Fields
  readonly error?: { readonly message: string }
}

/** The browser's debugging protocol over two pipes: messages are JSON texts that end with a zero byte. */
export class Connection {
  readonly #input: Writable
  readonly #waiting = new Map<number, Waiter & { readonly sessionId: string | undefined }>()
  readonly #listeners = new Map<string, (event: BrowserEvent) => void>()
  #nextId = 1
  #pieces: Buffer[] = []
  #ended = false

  constructor(input: Writable, output: Readable) {
    this.#input = input
    output.on('data', (piece: Buffer) => this.#read(piece))
    const end = () => {
      if (this.#ended) return
      this.#ended = true
      for (const waiter of this.#waiting.values()) waiter.reject(new ConnectionEnded('The browser has ended'))
      this.#waiting.clear()
    }
    output.on('close', end)
    output.on('error', end)
    input.on('error', end)
  }

  send(method: string, params: Fields = {}, sessionId?: string): Promise<Fields> {
    if (this.#ended) return Promise.reject(new ConnectionEnded('The browser has ended'))
    const id = this.#nextId++
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject, sessionId })
      this.#input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  /** One listener for each session; the browser's own events have the session ''. */
  listen(sessionId: string, listener: (event: BrowserEvent) => void): () => void {
    this.#listeners.set(sessionId, listener)
    return () => {
      this.#listeners.delete(sessionId)
      this.abandon(sessionId)
    }
  }

  /** Nobody is left to answer what a page was asked. */
  abandon(sessionId: string): void {
    for (const [id, waiter] of this.#waiting) {
      if (waiter.sessionId !== sessionId) continue
      this.#waiting.delete(id)
      waiter.reject(new ConnectionEnded('The page has gone'))
    }
  }

  #read(piece: Buffer): void {
    let rest = piece
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      this.#pieces.push(rest.subarray(0, end))
      const text = Buffer.concat(this.#pieces).toString('utf8')
      this.#pieces = []
      rest = rest.subarray(end + 1)
      try {
        this.#handle(JSON.parse(text) as Message)
      } catch (error) {
        // It is the listener's own, and the messages behind this one are for others.
        setImmediate(() => {
          throw error
        })
      }
    }
    if (rest.length > 0) this.#pieces.push(rest)
  }

  #handle(message: Message): void {
    if (message.id !== undefined) {
      const waiter = this.#waiting.get(message.id)
      this.#waiting.delete(message.id)
      if (message.error) waiter?.reject(new BrowserRefusal(message.error.message))
      else waiter?.resolve(message.result ?? {})
    } else if (message.method) {
      const { method, params = {}, sessionId } = message
      this.#listeners.get(sessionId ?? '')?.({ method, params, sessionId })
    }
  }
}
