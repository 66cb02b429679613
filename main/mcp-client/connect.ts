import {
  type AuthProvider,
  Client,
  ProtocolError,
  SdkHttpError,
  SSEClientTransport,
  StreamableHTTPClientTransport,
  type Transport,
  type VersionNegotiationMode,
} from '@modelcontextprotocol/client'
import { uniqBy } from 'es-toolkit'
import type { ResolvedMcpConnection } from '#shared/extensions'
import { firstCharacters, messageOf, timeLimit, unlessAborted } from '#shared/lib'
import { HiddenSecrets } from './hidden-secrets.ts'
import { limitedFetch } from './limited-fetch.ts'
import { type NoteProgram, ProgramTransport } from './program-transport.ts'
import { type ReadResult, readableResult } from './readable-result.ts'

/** A tool as its server describes it. The words are a stranger's. */
export interface ServerTool {
  readonly name: string
  readonly description: string
  readonly inputSchema: Readonly<Record<string, unknown>>
  /** The server says that the tool changes nothing. */
  readonly isReading: boolean
}

/** Access to a server to which the person has signed in. It doesn't last as long as a run may take. */
export interface AccessTokens {
  readonly current: () => Promise<string | null>
  /** After the server has refused this one. */
  readonly renew: (refused: string) => Promise<unknown>
}

export interface ConnectOptions {
  readonly noteProgram?: NoteProgram
  readonly tokens?: AccessTokens
  readonly signal?: AbortSignal
  /** The longest that it may take, and then again to list the tools. */
  readonly timeoutMs?: number
  /** The longest that a server may leave a call without a sign. */
  readonly callTimeoutMs?: number
}

/** Many a server is fetched by the program that starts it. */
const CONNECT_MS = 60_000
/** The longest wait for one answer: a server that hangs must not hold up a run for ever. */
const CALL_MS = 120_000
const LONGEST_CALL_MS = 600_000
/** No server has so many; one that never ends its list must not fill the memory. */
const MOST_TOOLS = 2000
const introduction = { name: 'Norvanta', version: '1' }

const authProviderOf = (tokens: AccessTokens, secrets: HiddenSecrets): AuthProvider => {
  let last = ''
  return {
    token: async () => {
      last = (await tokens.current()) ?? ''
      secrets.add(last)
      return last || undefined
    },
    onUnauthorized: async () => {
      await tokens.renew(last)
    },
  }
}

/** A server that answers. Close it when nobody needs it: a program of this computer runs as long. */
export class McpConnection {
  readonly #client: Client
  readonly #secrets: HiddenSecrets
  readonly #options: ConnectOptions

  private constructor(client: Client, secrets: HiddenSecrets, options: ConnectOptions) {
    this.#client = client
    this.#secrets = secrets
    this.#options = options
  }

  static async open(connection: ResolvedMcpConnection, options: ConnectOptions = {}): Promise<McpConnection> {
    const secrets = new HiddenSecrets(connection.secrets)
    const connect = async (
      change: Partial<ResolvedMcpConnection> = {},
      mode: VersionNegotiationMode = 'legacy',
    ) => {
      // What the library reports could hold anything that was sent.
      const client = new Client(introduction, { capabilities: {}, logger: {}, versionNegotiation: { mode } })
      const transport = transportOf({ ...connection, ...change }, options, secrets)
      try {
        const { signal, timeoutMs: timeout = CONNECT_MS } = options
        const limit = timeLimit(timeout)
        // For the first word of a server the library would wait for ever.
        const connected = await unlessAborted(
          signal ? AbortSignal.any([signal, limit]) : limit,
          client.connect(transport, { timeout, signal }).then(() => true),
        )
        signal?.throwIfAborted()
        if (!connected) throw new Error('Connecting timed out')
        return new McpConnection(client, secrets, options)
      } catch (error) {
        // The client may have let go of it already.
        await Promise.all([client.close(), transport.close()]).catch(() => {})
        throw transport instanceof ProgramTransport && transport.complaint
          ? new Error(`${messageOf(error)}: ${transport.complaint}`)
          : error
      }
    }
    try {
      return await connect()
    } catch (error) {
      const fail = () => {
        throw failureOf(error, secrets)
      }
      if (refusesVersion(error)) return connect({}, 'auto').catch(fail)
      return speaksOlderWay(connection, error) ? connect({ transport: 'sse' }).catch(fail) : fail()
    }
  }

  /** Every tool once. */
  async listTools(): Promise<readonly ServerTool[]> {
    // Its pages come one after another, and a server may always have another one.
    const signal = timeLimit(this.#options.timeoutMs ?? CONNECT_MS)
    const { tools } = await this.#client.listTools({}, { signal }).catch((error) => {
      throw failureOf(error, this.#secrets)
    })
    return uniqBy(tools, ({ name }) => name)
      .slice(0, MOST_TOOLS)
      .map(({ name, description = '', inputSchema, annotations }) =>
        this.#secrets.hideIn({
          name,
          description,
          inputSchema,
          isReading: annotations?.readOnlyHint === true,
        }),
      )
  }

  /** Fails when no answer comes. A refusal of the server is one. */
  async callTool(
    name: string,
    args: Readonly<Record<string, unknown>>,
    signal?: AbortSignal,
  ): Promise<ReadResult> {
    const timeout = this.#options.callTimeoutMs ?? CALL_MS
    try {
      const result = await this.#client.callTool(
        { name, arguments: { ...args } },
        // Servers that tell how far they are may take longer.
        {
          timeout,
          signal,
          onprogress: () => {},
          resetTimeoutOnProgress: true,
          maxTotalTimeout: LONGEST_CALL_MS,
        },
      )
      const { text, ...others } = readableResult(result)
      return { ...others, text: this.#secrets.hide(text) }
    } catch (error) {
      signal?.throwIfAborted()
      const failure = failureOf(error, this.#secrets)
      if (error instanceof ProtocolError) return { text: failure.message, images: [], isFailed: true }
      // A letter would be sent twice by whoever takes a late answer for a call that wasn't made.
      const isRefused = error instanceof SdkHttpError && error.status < 500
      throw isRefused ? failure : new Error(`${failure.message}. ${UNKNOWN_OUTCOME}`)
    }
  }

  close(): Promise<void> {
    return this.#client.close()
  }
}

const UNKNOWN_OUTCOME =
  'If it was to change or send something, that may have happened all the same: find out before you call it again.'

/** Servers of the newest protocol don't know how older ones begin. */
const refusesVersion = (error: unknown): boolean =>
  error instanceof ProtocolError || /protocol version/i.test(messageOf(error))

/** Over HTTP there are two ways, and nobody sees from an address which one it is. */
const speaksOlderWay = ({ transport }: ResolvedMcpConnection, error: unknown): boolean =>
  transport === 'http' && error instanceof SdkHttpError && [400, 404, 405].includes(error.status)

const transportOf = (
  { transport, command = '', args = [], env = {}, url = '', headers }: ResolvedMcpConnection,
  { noteProgram, tokens }: ConnectOptions,
  secrets: HiddenSecrets,
): Transport => {
  if (transport === 'stdio') return new ProgramTransport({ command, args, env }, noteProgram)
  const options = {
    requestInit: { headers: { ...headers } },
    fetch: limitedFetch,
    ...(tokens && { authProvider: authProviderOf(tokens, secrets) }),
  }
  return transport === 'sse'
    ? new SSEClientTransport(new URL(url), options)
    : new StreamableHTTPClientTransport(new URL(url), options)
}

/** Some answer with a whole page. */
const LONGEST_FAILURE = 1000

/** Words a failed connection for people: the library leaves out what the server answered. */
const failureOf = (error: unknown, secrets: HiddenSecrets): Error => {
  const status = error instanceof SdkHttpError ? error.status : undefined
  const { cause } = error as Error
  // Of a server that can't be reached the reason stands one level deeper.
  const reason = cause instanceof Error && cause.message ? `: ${cause.message}` : ''
  const text = firstCharacters(secrets.hide(`${messageOf(error)}${reason}`), LONGEST_FAILURE)
  return new Error(status === undefined ? text : `${text} (HTTP ${status})`)
}
