import { timingSafeEqual } from 'node:crypto'
import { once } from 'node:events'
import { mkdir } from 'node:fs/promises'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { createLogger, type UserId } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import { AUTOMATE_HTTP_SERVER_PORT, type AutomateServerState } from '#shared/automation'
import { initializeQueue, messageOf, ToldError, toldText } from '#shared/lib'
import { i18n, withDetail } from '#shared/localization'
import { type AutomateHttpSettingsStore, SHORTEST_KEY } from './automate-http-settings-store.ts'
import { AutomateHttpError, sendError } from './http.ts'
import type { RouteHandler } from './routes.ts'

const logger = createLogger('[AutomateHttpServer]')
const TEXTS = 'common:extensions.automateHttpServer'

/** Ports that are tried, the first one included. */
const AUTOMATE_HTTP_SERVER_PORT_ATTEMPTS = 12
const LAST_PORT = 65_535
const HOST = '127.0.0.1'
/** Connections that may wait without having shown the key. */
const MOST_STRANGERS = 64

export interface AutomateServerParts {
  readonly settingsStore: AutomateHttpSettingsStore
  /** The folder of runs that want one of their own. */
  readonly workspace: string
  /** Tried in this order. */
  readonly routes: readonly RouteHandler[]
  /** Programs may ask from now on. */
  readonly onStart: () => void
  /** Nobody waits for an answer any more. */
  readonly onStop: () => void
  /** Programs need another address, and another key. */
  readonly onMove: (port: number) => void
}

const isPort = (port: number): boolean => Number.isInteger(port) && port >= 1 && port <= LAST_PORT

const isInUse = (error: unknown): boolean => (error as NodeJS.ErrnoException).code === 'EADDRINUSE'

/** Words a failure for the extension's page. */
const textFor = (error: unknown): string =>
  toldText(error) ?? withDetail(i18n.t(`${TEXTS}.error`), messageOf(error))

/**
 * Lets other programs of this computer ask the assistant. Whoever has the key may do so, and nobody else: pages of
 * a browser can reach this address, too.
 */
export class AutomateHttpServer {
  readonly #parts: AutomateServerParts
  readonly #transition = initializeQueue()
  #server: Server | null = null
  /** Connections without a right request so far, the oldest first. */
  readonly #strangers = new Set<Socket>()
  /** The access key in force. An empty one fits nothing. */
  #token = ''
  #preferredPort = AUTOMATE_HTTP_SERVER_PORT
  #port = AUTOMATE_HTTP_SERVER_PORT
  #lastError: string | undefined

  constructor(parts: AutomateServerParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    handleIpcInvoke('automation-api-state', () => this.getState())
    handleIpcInvoke('automation-api-set-enabled', async (_event, enabled) => {
      await this.#parts.settingsStore.setEnabled(enabled)
      await this.reconcile()
      return this.getState()
    })
    handleIpcInvoke('automation-api-regenerate-key', async () => {
      await this.#parts.settingsStore.regenerateToken()
      await this.reconcile()
      return this.getState()
    })
  }

  /** Goes on if this person has left it on. Otherwise no key is read or made. */
  setUser(userId: UserId): Promise<void> {
    const { settingsStore } = this.#parts
    return this.#transition.run(async () => {
      await this.#stop()
      this.#lastError = undefined
      await settingsStore.setUser(userId)
      if (userId !== null && (await settingsStore.wasEnabled())) await this.#reconcile()
    })
  }

  async getState(): Promise<AutomateServerState> {
    const { settingsStore } = this.#parts
    const secureStorageAvailable = settingsStore.isSecureStorageAvailable()
    let settings = { enabled: false, token: '' }
    let error = this.#lastError
    if (secureStorageAvailable)
      try {
        settings = await settingsStore.get()
      } catch (failure) {
        error = textFor(failure)
      }
    return {
      ...settings,
      endpoint: `http://${HOST}:${this.#port}`,
      port: this.#port,
      preferredPort: this.#preferredPort,
      running: this.#server !== null,
      secureStorageAvailable,
      ...(error !== undefined && { error }),
    }
  }

  /** Brings the server in line with its settings. */
  reconcile(): Promise<void> {
    return this.#transition.run(() => this.#reconcile())
  }

  /** From the application's command line. */
  async setLaunchPort(port: number): Promise<void> {
    if (!isPort(port)) throw new Error(`Invalid Automate HTTP server port: ${port}`)
    if (port === this.#preferredPort) return
    await this.#transition.run(async () => {
      const wasRunning = this.#server !== null
      await this.#stop()
      this.#preferredPort = port
      this.#port = port
      if (wasRunning) await this.#reconcile()
    })
  }

  async #reconcile(): Promise<void> {
    const { settingsStore } = this.#parts
    try {
      const { enabled, token } = await settingsStore.get()
      if (enabled) await this.#start(token)
      else await this.#stop()
      this.#lastError = undefined
    } catch (error) {
      this.#lastError = textFor(error)
      await this.#stop()
      throw error
    }
  }

  async #start(token: string): Promise<void> {
    if (token.length < SHORTEST_KEY)
      throw new Error(`The Automate HTTP server key must contain at least ${SHORTEST_KEY} characters`)
    if (this.#server) {
      if (token === this.#token) return
      // Whoever still listens with the old key would go on hearing the person.
      await this.#sendAway(this.#server)
      this.#token = token
      this.#parts.onStart()
      return
    }
    const { workspace, settingsStore, onStart, onMove } = this.#parts
    await mkdir(workspace, { recursive: true })
    const { server, port } = await this.#listenOnAvailablePort()
    server.on('error', (error) => logger.error('Server error:', error))
    server.on('connection', (socket) => this.#limitStrangers(socket))
    this.#server = server
    this.#port = port
    const moved = await settingsStore.moveTo(port, this.#preferredPort)
    this.#token = moved.token
    onStart()
    if (port !== this.#preferredPort)
      logger.warn(`Port ${this.#preferredPort} was in use; listening on ${port} instead`)
    logger.info(`Listening on http://${HOST}:${port}; workspace=${workspace}`)
    if (moved.isKeyNew) onMove(port)
  }

  /**
   * Each connection takes one of the files that Norvanta may have open. Without a limit anybody on this computer could
   * keep it from storing anything; one that turned new connections away would lock out those with the key as well.
   */
  #limitStrangers(socket: Socket): void {
    this.#strangers.add(socket)
    socket.once('close', () => this.#strangers.delete(socket))
    const [oldest = socket] = this.#strangers
    if (this.#strangers.size <= MOST_STRANGERS) return
    this.#strangers.delete(oldest)
    oldest.destroy()
  }

  async #listenOnAvailablePort(): Promise<{ server: Server; port: number }> {
    const first = this.#preferredPort
    const last = Math.min(first + AUTOMATE_HTTP_SERVER_PORT_ATTEMPTS - 1, LAST_PORT)
    for (let port = first; port <= last; port++) {
      const server = createServer((request, response) => void this.#handle(request, response))
      try {
        server.listen(port, HOST)
        await once(server, 'listening')
        return { server, port }
      } catch (error) {
        server.close()
        if (!isInUse(error)) throw error
      }
    }
    throw new ToldError(i18n.t(`${TEXTS}.portsInUse`, { first, last }))
  }

  async #stop(): Promise<void> {
    const server = this.#server
    this.#server = null
    if (!server) return
    const closed = once(server, 'close')
    server.close()
    await this.#sendAway(server)
    await closed
  }

  /** Ends all that programs have asked for. They hear why before they lose their connection. */
  async #sendAway(server: Server): Promise<void> {
    this.#token = ''
    this.#parts.onStop()
    await setImmediate()
    server.closeAllConnections()
  }

  #isAllowed({ headers: { authorization = '' } }: IncomingMessage): boolean {
    const [given, wanted] = [authorization, `Bearer ${this.#token}`].map((text) => Buffer.from(text))
    if (!this.#token || !given || !wanted || given.length !== wanted.length) return false
    return timingSafeEqual(given, wanted)
  }

  async #handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      // Before everything else: whoever has no key learns nothing, not even which paths there are.
      if (!this.#isAllowed(request)) throw new AutomateHttpError(401, 'Unauthorized', 'authentication_error')
      this.#strangers.delete(request.socket)
      const url = new URL(request.url ?? '/', `http://${HOST}`)
      for (const answer of this.#parts.routes) if (await answer({ request, response, url })) return
      throw new AutomateHttpError(404, 'Not found')
    } catch (error) {
      const isExpected = error instanceof AutomateHttpError && error.status !== 400
      if (!isExpected) logger.error('Request failed:', messageOf(error))
      if (response.headersSent) response.end()
      else sendError(response, error)
    }
  }
}
