import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { placeholderHost } from '../wire/placeholder.ts'
import type { Addresses } from './addresses.ts'
import { VoiceEngine } from './voice-engine.ts'

export type SchemeHandler = (request: Request) => Response | Promise<Response>

const sharing = ({ headers }: IncomingMessage): readonly (readonly [string, string])[] => [
  ['access-control-allow-origin', headers.origin ?? '*'],
  ['access-control-allow-credentials', 'true'],
  ['access-control-allow-methods', headers['access-control-request-method'] ?? '*'],
  ['access-control-allow-headers', headers['access-control-request-headers'] ?? '*'],
]

/** Answers the browser's requests for pages of registered schemes through their handlers. */
export class SchemeServer {
  readonly #addresses: Addresses
  readonly #server: Server
  readonly #voice = new VoiceEngine()
  readonly handlers = new Map<string, SchemeHandler>()

  constructor(addresses: Addresses) {
    this.#addresses = addresses
    this.#server = createServer((request, response) => {
      this.#answer(request, response).catch((error: unknown) => {
        console.error('[protocol] A handler failed:', error)
        if (response.headersSent) response.destroy()
        else response.writeHead(500).end()
      })
    })
    this.#server.unref()
  }

  /** Starts on a free port of this run and returns it. */
  listen(): Promise<number> {
    return new Promise((resolve, reject) => {
      this.#server.once('error', reject)
      this.#server.listen(0, '127.0.0.1', () => resolve((this.#server.address() as AddressInfo).port))
    })
  }

  /** Where the handler of that name answers in the place of an address of the web. */
  standIn(name: string, url: string): string {
    return `http://${this.#host}/${name}/${encodeURIComponent(url)}`
  }

  get #host(): string {
    return `127.0.0.1:${(this.#server.address() as AddressInfo).port}`
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { host } = request.headers
    if (host === placeholderHost) return
    const isWeb = host === this.#host
    const [, name = '', address = ''] = isWeb ? (request.url ?? '').split('/') : []
    const url = isWeb
      ? decodeURIComponent(address)
      : this.#addresses.fromBrowser(`http://${host}${request.url}`)
    const handler = this.handlers.get(isWeb ? name : url.slice(0, url.indexOf(':')))
    if (!handler) {
      response.writeHead(404).end()
      return
    }
    // The page is at home at the address that it asked for; to the browser's network ours is a foreign one.
    if (isWeb) for (const [header, value] of sharing(request)) response.setHeader(header, value)
    if (isWeb && request.method === 'OPTIONS' && request.headers['access-control-request-method']) {
      response.writeHead(204).end()
      return
    }
    const hasBody = request.method !== 'GET' && request.method !== 'HEAD'
    const headers = new Headers()
    for (const [name, value] of Object.entries(request.headers))
      if (typeof value === 'string' && name !== 'host' && name !== 'connection')
        headers.set(name, this.#addresses.fromBrowser(value))
    const answer = await this.#voice.answer(
      new Request(url, {
        method: request.method ?? 'GET',
        headers,
        ...(hasBody ? { body: Readable.toWeb(request) as ReadableStream<Uint8Array>, duplex: 'half' } : {}),
      } as RequestInit),
      handler,
    )
    const answerHeaders: Record<string, string[]> = { 'cache-control': ['no-store'] }
    for (const [name, value] of answer.headers) {
      const known = name === 'set-cookie' ? (answerHeaders[name] ?? []) : []
      answerHeaders[name] = [...known, this.#addresses.toBrowser(value)]
    }
    response.writeHead(answer.status, answer.statusText, answerHeaders)
    if (!answer.body || request.method === 'HEAD') {
      response.end()
      return
    }
    const body = Readable.fromWeb(answer.body as ReadableStream)
    body.on('error', () => response.destroy())
    response.on('close', () => body.destroy())
    body.pipe(response)
  }
}
