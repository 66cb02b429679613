import { once } from 'node:events'
import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { setTimeout as wait } from 'node:timers/promises'
import { findFreePort } from '#main/model-runtime/process'
import { jsonReply, type Reply, type Request } from './message.ts'

/** A device travels with its whole profile, and some people have thousands of macros. */
const MAX_BODY_BYTES = 16 * 1024 * 1024
/** What strangers send, such as the form of the sign-in page, is short. */
const MAX_STRANGERS_BODY_BYTES = 64 * 1024
const MAX_COUNTED_PATHS = 1000
const HOST = '127.0.0.1'

/** Takes over a connection that is to become a web socket. */
export type Upgrade = (address: URL, message: IncomingMessage, socket: Duplex, head: Buffer) => void

interface ServerParts {
  readonly answer: (request: Request) => Promise<Reply>
  readonly upgrade?: Upgrade
  /** Whether somebody known makes a request; only they may send much. */
  readonly isKnown?: (headers: IncomingHttpHeaders) => boolean
}

/**
 * A busy computer may use a connection again long after the usual five seconds. What is asked on one that has just
 * been closed gets lost.
 */
const KEPT_OPEN_MS = 120_000

/** An HTTP server for this computer only. It can go away and come back, as a real service sometimes does. */
export class LocalServer {
  readonly #parts: ServerParts
  readonly #counts = new Map<string, number>()
  #server: Server | null = null
  #port: number
  /** Connections that became web sockets; the server itself forgets them. */
  readonly #upgraded = new Set<Duplex>()
  #delay: number | Promise<unknown> = 0

  constructor(port: number, parts: ServerParts) {
    this.#port = port
    this.#parts = parts
  }

  get url(): string {
    return `http://${HOST}:${this.#port}`
  }

  /** Requests that arrived so far, by path. */
  get requestCounts(): Readonly<Record<string, number>> {
    return Object.fromEntries(this.#counts)
  }

  /** Holds every answer back, for milliseconds or until something has happened; requests are carried out at once. */
  delayAnswers(delay: number | Promise<unknown>): void {
    this.#delay = delay
  }

  /** Starts listening; after a `close` on the same port as before. */
  async open(): Promise<void> {
    if (this.#server) return
    const server = createServer((request, response) => void this.#serve(request, response))
    server.keepAliveTimeout = KEPT_OPEN_MS
    if (this.#parts.upgrade) server.on('upgrade', (...args) => this.#handOver(...args))
    this.#server = server
    try {
      // One of the system's own choice could be somebody else's when we come back to it.
      server.listen(this.#port || (await findFreePort()), HOST)
      await once(server, 'listening')
    } catch (error) {
      this.#server = null
      throw error
    }
    this.#port = (server.address() as AddressInfo).port
  }

  /** Stops listening and cuts every connection, answered or not. */
  async close(): Promise<void> {
    const server = this.#server
    if (!server) return
    this.#server = null
    const closed = once(server, 'close')
    server.close()
    server.closeAllConnections()
    for (const socket of this.#upgraded) socket.destroy()
    await closed
  }

  #handOver(message: IncomingMessage, socket: Duplex, head: Buffer): void {
    socket.on('error', () => socket.destroy())
    const address = this.#isOurs(message) && addressOf(message)
    if (!address) {
      socket.destroy()
      return
    }
    this.#upgraded.add(socket)
    socket.once('close', () => this.#upgraded.delete(socket))
    this.#parts.upgrade?.(address, message, socket, head)
  }

  /** A foreign host name that leads here would let its pages pass for ours. */
  #isOurs({ headers }: IncomingMessage): boolean {
    const origin = `http://${headers.host ?? ''}`
    return origin === this.url || origin === `http://localhost:${this.#port}`
  }

  async #serve(message: IncomingMessage, response: ServerResponse): Promise<void> {
    const reply = await this.#replyTo(message).catch((error: unknown) => {
      if (!message.destroyed) console.error('A request could not be read:', error)
      return null
    })
    if (typeof this.#delay !== 'number') await this.#delay
    else if (this.#delay > 0) await wait(this.#delay, undefined, { ref: false })
    if (!reply || response.destroyed) {
      response.destroy()
      return
    }
    response.writeHead(reply.status, { ...reply.headers, 'X-Content-Type-Options': 'nosniff' })
    const { body } = reply
    if (body === undefined || typeof body === 'string' || Buffer.isBuffer(body)) response.end(body)
    else if (message.method === 'HEAD') response.end()
    else
      await pipeline(body, response).catch((error: NodeJS.ErrnoException) => {
        // People cancel their downloads.
        if (error.code !== 'ERR_STREAM_PREMATURE_CLOSE') console.error(`${message.url} broke off:`, error)
      })
  }

  async #replyTo(message: IncomingMessage): Promise<Reply> {
    if (!this.#isOurs(message)) return jsonReply(421, ['This host is not served here.'])
    const address = addressOf(message)
    if (!address) return jsonReply(400, ['The address is not valid.'])
    const count = this.#counts.get(address.pathname) ?? 0
    if (count > 0 || this.#counts.size < MAX_COUNTED_PATHS) this.#counts.set(address.pathname, count + 1)
    const isKnown = this.#parts.isKnown?.(message.headers) ?? false
    const body = await bodyOf(message, isKnown ? MAX_BODY_BYTES : MAX_STRANGERS_BODY_BYTES)
    if (!body) return jsonReply(413, ['The request is too large.'])
    return this.#parts.answer({
      method: message.method ?? 'GET',
      path: address.pathname,
      query: address.searchParams,
      headers: message.headers,
      body,
      origin: address.origin,
    })
  }
}

/** A path that begins with two slashes names a host when it stands alone. */
const addressOf = ({ headers, url }: IncomingMessage): URL | null =>
  url?.startsWith('/') ? new URL(`http://${headers.host}${url}`) : null

/** The whole body, or nothing when it is too large to be meant. */
const bodyOf = async (message: IncomingMessage, maxBytes: number): Promise<Buffer | null> => {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of message as AsyncIterable<Buffer>) {
    size += chunk.length
    if (size <= maxBytes) chunks.push(chunk)
  }
  return size <= maxBytes ? Buffer.concat(chunks) : null
}
