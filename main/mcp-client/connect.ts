import {
  type AuthProvider,
  Client,
  SdkHttpError,
  SSEClientTransport,
  StreamableHTTPClientTransport,
  type Tool,
  type Transport,
} from '@modelcontextprotocol/client'
import type { ResolvedMcpConnection } from '#shared/extensions'
import { firstCharacters, messageOf, timeLimit } from '#shared/lib'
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
}

/** Many a server is fetched by the program that starts it. */
const CONNECT_MS = 60_000
const CALL_MS = 300_000
/** No server has so many; one that never ends its list must not fill the memory. */
const MOST_TOOLS = 2000
/** What a server answers that only speaks the older way over HTTP. */
const olderServerStatuses = [400, 404, 405]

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
  readonly #timeout: number

  private constructor(client: Client, secrets: HiddenSecrets, timeout: number) {
    this.#client = client
    this.#secrets = secrets
    this.#timeout = timeout
  }

  static async open(connection: ResolvedMcpConnection, options: ConnectOptions = {}): Promise<McpConnection> {
    const secrets = new HiddenSecrets(connection.secrets)
    const { signal, timeoutMs: timeout = CONNECT_MS } = options
    const connect = async (one: ResolvedMcpConnection) => {
      const client = new Client({ name: 'Norvanta', version: '1' }, { capabilities: {} })
      const transport = transportOf(one, options, secrets)
      try {
        await client.connect(transport, { timeout, signal })
        return new McpConnection(client, secrets, timeout)
      } catch (error) {
        await client.close().catch(() => {})
        throw transport instanceof ProgramTransport && transport.complaint
          ? new Error(`${messageOf(error)}: ${transport.complaint}`)
          : error
      }
    }
    try {
      return await connect(connection)
    } catch (error) {
      const isOlder =
        connection.transport === 'http' &&
        error instanceof SdkHttpError &&
        olderServerStatuses.includes(error.status ?? 0)
      if (!isOlder) throw failureOf(error, secrets)
      return connect({ ...connection, transport: 'sse' }).catch(() => {
        throw failureOf(error, secrets)
      })
    }
  }

  /** Every tool once. */
  async listTools(): Promise<readonly ServerTool[]> {
    const found = new Map<string, Tool>()
    // One that always has another page comes to an end, too.
    const signal = timeLimit(this.#timeout)
    let cursor: string | undefined
    try {
      do {
        const page = await this.#client.listTools(cursor === undefined ? {} : { cursor }, { signal })
        for (const tool of page.tools) if (!found.has(tool.name)) found.set(tool.name, tool)
        cursor = page.nextCursor
      } while (cursor !== undefined && found.size < MOST_TOOLS)
    } catch (error) {
      throw failureOf(error, this.#secrets)
    }
    return [...found.values()]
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

  async callTool(
    name: string,
    args: Readonly<Record<string, unknown>>,
    signal?: AbortSignal,
  ): Promise<ReadResult> {
    try {
      const result = await this.#client.callTool(
        { name, arguments: { ...args } },
        { timeout: CALL_MS, signal },
      )
      const { text, ...others } = readableResult(result)
      return { ...others, text: this.#secrets.hide(text) }
    } catch (error) {
      signal?.throwIfAborted()
      throw failureOf(error, this.#secrets)
    }
  }

  close(): Promise<void> {
    return this.#client.close()
  }
}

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

/** What people read of a connection that failed: the library leaves out what the server answered. */
const failureOf = (error: unknown, secrets: HiddenSecrets): Error => {
  const status = error instanceof SdkHttpError ? error.status : undefined
  const { cause } = error as Error
  // Of a server that can't be reached the reason stands one level deeper.
  const reason = cause instanceof Error && cause.message ? `: ${cause.message}` : ''
  const text = firstCharacters(secrets.hide(`${messageOf(error)}${reason}`), LONGEST_FAILURE)
  return new Error(status === undefined ? text : `${text} (HTTP ${status})`)
}
