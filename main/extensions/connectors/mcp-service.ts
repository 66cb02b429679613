import { createLogger, type UserId } from '#main/node'
import type { OfferedConnector } from '#main/workflowWorker'
import {
  connectorSites,
  type McpConnectionResult,
  type McpServer,
  type McpServerRegistration,
  type ResolvedMcpConnection,
  toolSummaries,
} from '#shared/extensions'
import { messageOf } from '#shared/lib'
import type { ConnectorLibraries } from './connector-libraries.ts'
import { type ConnectorLibrary, placesOf } from './connector-library.ts'
import { type SecretEntries, secretKey, secretNames } from './secrets.ts'
import { ServerTokens, type SignInParts } from './sign-in/index.ts'
import { readTokens, tokenEntry } from './tokens.ts'

const logger = createLogger('[McpService]:')
const NOT_READY = 'This server is not ready to connect (missing authorization or configuration).'

const valuesOf = (entries: SecretEntries, kind: 'header' | 'env'): Readonly<Record<string, string>> =>
  Object.fromEntries(
    (secretNames(entries, kind) ?? []).map((name) => [name, entries[secretKey(kind, name)] ?? '']),
  )

/** How to reach a server, with its secrets; null where one is missing. */
const resolve = (server: McpServerRegistration, entries: SecretEntries): ResolvedMcpConnection | null => {
  const { id, name, transport, requireApproval, disabledTools, authType } = server
  const { oauthTokens, ...secrets } = entries
  const known = {
    serverId: id,
    serverKey: name,
    serverName: name,
    transport,
    requireApproval,
    ...(disabledTools && { disabledTools }),
    secrets: Object.values(secrets),
  }
  if (transport === 'stdio') {
    const { command = '', args = [], env } = server
    return { ...known, command, args, env: { ...env, ...valuesOf(entries, 'env') } }
  }
  const { url = '', apiKeyHeaderName = '', apiKeyPrefix = 'Bearer ' } = server
  // A header that a server names may still wait for its value.
  const named = Object.entries({ ...server.headers, ...valuesOf(entries, 'header') })
  const headers = Object.fromEntries(named.filter(([, value]) => value !== ''))
  if (authType === 'apiKey') {
    if (!entries.apiKey) return null
    headers[apiKeyHeaderName.trim() || 'Authorization'] = `${apiKeyPrefix}${entries.apiKey}`
  }
  if (authType !== 'oauth') return { ...known, url, headers }
  return oauthTokens ? { ...known, url, headers, isSignedIn: true } : null
}

/** Reaches the services that people let the assistant use. */
export class McpService {
  readonly #libraries: ConnectorLibraries
  readonly #tokens = new ServerTokens()
  /** Ends what is done for the user who is signed in now. */
  #session = new AbortController()

  readonly #signInParts: SignInParts
  /** Sign-ins that go on now, by the ids of their servers. */
  readonly #signIns = new Map<
    string,
    { readonly control: AbortController; readonly done: Promise<unknown> }
  >()
  /** Servers whose connection is tested now. */
  readonly #tested = new Set<string>()

  constructor(libraries: ConnectorLibraries, signInParts: SignInParts) {
    this.#libraries = libraries
    this.#signInParts = signInParts
  }

  /**
   * The library of the person of now. What takes its time, such as a sign-in, takes it first and goes on with it:
   * nothing of it lands with somebody else. Nobody keeps it for longer.
   */
  get library(): ConnectorLibrary {
    return this.#libraries.current
  }

  /** Ends the sign-ins of the last user. */
  setUser(userId: UserId): Promise<void> {
    this.#session.abort(new Error('Somebody else has signed in meanwhile.'))
    this.#session = new AbortController()
    return this.#libraries.setUser(userId)
  }

  /** Lists the connectors with what goes on with each of them now. */
  async list(): Promise<readonly McpServer[]> {
    const servers = await this.library.list()
    return servers.map((server) => {
      const busy = this.#signIns.has(server.id) ? 'signIn' : this.#tested.has(server.id) ? 'test' : undefined
      return busy ? { ...server, busy } : server
    })
  }

  /** Also for a server that is switched off. Null for one that is gone or lacks something. */
  async resolveConfig(id: string, library = this.library): Promise<ResolvedMcpConnection | null> {
    const stored = await library.read(id)
    return stored && resolve(stored.registration, stored.secrets)
  }

  /** Lists the connectors that are switched on and allowed for a run, without their secrets. */
  async listForRun(
    isAllowed: (server: McpServer) => boolean = () => true,
  ): Promise<readonly OfferedConnector[]> {
    const servers = await this.library.list()
    return servers
      .filter((server) => server.enabled && isAllowed(server))
      .map(
        ({ id, name, description, activation, requireApproval, cachedTools, disabledTools, url, args }) => ({
          id,
          name,
          description,
          activation,
          requireApproval,
          cachedTools,
          ...(disabledTools && { disabledTools }),
          sites: connectorSites({ url, args }),
        }),
      )
  }

  /** How a run reaches a server. One that was switched off meanwhile it doesn't. */
  async reachForRun(id: string): Promise<ResolvedMcpConnection | null> {
    const stored = await this.library.read(id)
    return stored?.registration.enabled ? resolve(stored.registration, stored.secrets) : null
  }

  /** The token for a server to which the person has signed in. `refused` is one that it doesn't take any more. */
  getToken(id: string, refused?: string): Promise<string | null> {
    return this.#tokens.get(this.library, id, refused)
  }

  /** Connects to a server, and keeps what came of it with the server. */
  async testConnection(id: string): Promise<McpConnectionResult> {
    const { library } = this
    const { signal } = this.#session
    this.#tested.add(id)
    try {
      const result = await this.#listTools(library, id, signal).catch((error): McpConnectionResult => {
        logger.warn(`Test connection to "${id}" failed`)
        return { status: 'error', tools: [], error: messageOf(error) }
      })
      // What ends because the person leaves says nothing of the server.
      if (!signal.aborted) await library.persistConnectionResult(id, result)
      return result
    } finally {
      this.#tested.delete(id)
    }
  }

  /** Has the person sign in with their browser. Whoever asks once more for the same server means only that. */
  async signIn(id: string): Promise<McpServer> {
    const former = this.#signIns.get(id)
    former?.control.abort(new Error('Authorization was superseded by a newer attempt.'))
    const control = new AbortController()
    const signal = AbortSignal.any([this.#session.signal, control.signal])
    const done = this.#runSignIn(id, signal, former?.done)
    const attempt = { control, done: done.catch(() => undefined) }
    this.#signIns.set(id, attempt)
    try {
      return await done
    } finally {
      if (this.#signIns.get(id) === attempt) this.#signIns.delete(id)
    }
  }

  /** Ends a sign-in that goes on, and with it the wait for the browser. */
  cancelSignIn(id: string): void {
    this.#signIns.get(id)?.control.abort(new Error('Authorization was cancelled.'))
  }

  signOut(id: string): Promise<McpServer> {
    return this.library.changeSecrets(id, ({ oauthTokens: _forgotten, ...others }) => others)
  }

  async #runSignIn(id: string, signal: AbortSignal, former?: Promise<unknown>): Promise<McpServer> {
    const { library } = this
    // It may still hold the address to which the browser comes back.
    await former
    const stored = await library.read(id)
    if (!stored) throw new Error(`MCP server "${id}" not found.`)
    const { registration: server, secrets } = stored
    const { runInteractiveOauth } = await import('./sign-in/sign-in.ts')
    const request = {
      server,
      clientSecret: secrets.oauthClientSecret,
      lastToken: readTokens(secrets)?.access_token,
    }
    const { tokens, source } = await runInteractiveOauth(request, this.#signInParts, signal)
    signal.throwIfAborted()
    return library.changeSecrets(id, (entries, now) => {
      if (placesOf(now) !== placesOf(server))
        throw new Error('The address of this server was changed meanwhile.')
      return { ...entries, ...tokenEntry(tokens, source) }
    })
  }

  async #listTools(library: ConnectorLibrary, id: string, signal: AbortSignal): Promise<McpConnectionResult> {
    const config = await this.resolveConfig(id, library)
    if (!config) throw new Error(NOT_READY)
    // The protocol takes a while to load, and most people never need it here.
    const { McpConnection } = await import('#main/mcp-client')
    const tokens = {
      current: () => this.#tokens.get(library, id),
      renew: (refused: string) => this.#tokens.get(library, id, refused),
    }
    const connection = await McpConnection.open(config, { signal, ...(config.isSignedIn && { tokens }) })
    try {
      return { status: 'ok', tools: toolSummaries(await connection.listTools()) }
    } finally {
      await connection.close().catch(() => {})
    }
  }
}
