import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { type WebSocket, WebSocketServer } from 'ws'

const END = '\u001e'

/** The smallest hub that the client's library takes for one; it says whatever a test wants. */
export class FakeHub {
  url = ''
  /** What clients invoked: the method and its arguments. */
  readonly invocations: unknown[][] = []
  /** The tokens with which connections were opened. */
  readonly tokens: (string | undefined)[] = []
  isAway = false
  readonly #http: Server
  readonly #sockets: WebSocketServer

  constructor() {
    this.#http = createServer((_request, response) => {
      response.writeHead(this.isAway ? 503 : 200, { 'content-type': 'application/json' })
      const availableTransports = [{ transport: 'WebSockets', transferFormats: ['Text'] }]
      response.end(JSON.stringify({ connectionId: 'a', connectionToken: 'a', availableTransports }))
    })
    this.#sockets = new WebSocketServer({ server: this.#http })
    this.#sockets.on('connection', (socket, request) => {
      this.tokens.push(request.headers.authorization?.replace('Bearer ', ''))
      socket.on('message', (data) => this.#read(socket, String(data)))
    })
  }

  async start(): Promise<void> {
    await new Promise<void>((resolve) => this.#http.listen(0, '127.0.0.1', resolve))
    this.url = `http://127.0.0.1:${(this.#http.address() as AddressInfo).port}/hub`
  }

  get connections(): number {
    return this.#sockets.clients.size
  }

  /** Tells every client the same. */
  say(target: string, ...args: unknown[]): void {
    this.sayText(JSON.stringify({ type: 1, target, arguments: args }))
  }

  sayText(text: string): void {
    for (const socket of this.#sockets.clients) socket.send(text + END)
  }

  /** Goes without a word, as a hub does whose computer lost its power. */
  goAway(): void {
    this.isAway = true
    for (const socket of this.#sockets.clients) socket.terminate()
  }

  async close(): Promise<void> {
    this.goAway()
    this.#sockets.close()
    this.#http.closeAllConnections()
    await new Promise((resolve) => this.#http.close(resolve))
  }

  #read(socket: WebSocket, frame: string): void {
    for (const text of frame.split(END)) {
      if (!text) continue
      const message = JSON.parse(text)
      if (message.protocol) socket.send(`{}${END}`)
      else if (message.type === 1) this.invocations.push([message.target, ...message.arguments])
    }
  }
}
