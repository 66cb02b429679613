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
import { messageOf } from '#shared/lib'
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

interface ConnectOptions {
  readonly noteProgram?: NoteProgram
  /** Gives the token of now, and a new one once the server has refused it. */
  readonly authProvider?: AuthProvider
  readonly signal?: AbortSignal
}

const CONNECT_MS = 60_000
const CALL_MS = 300_000
/** No server has so many; one that never ends its list must not fill the memory. */
const MOST_TOOLS = 2000
/** What a server answers that only speaks the older way over HTTP. */
const olderServerStatuses = [400, 404, 405]

/** What people read of a connection that failed: the library leaves out what the server answered. */
const failureOf = (error: unknown): Error => {
  const status = error instanceof SdkHttpError ? error.status : undefined
  const text = messageOf(error)
  return status === undefined || text.includes(String(status))
    ? new Error(text, { cause: error })
    : new Error(`${text} (HTTP ${status})`, { cause: error })
}

const transportOf = (
  { transport, command = '', args = [], env = {}, url = '', headers }: ResolvedMcpConnection,
  { noteProgram, authProvider }: ConnectOptions,
): Transport => {
  if (transport === 'stdio') return new ProgramTransport({ command, args, env }, noteProgram)
  const options = { requestInit: { headers: { ...headers } }, authProvider }
  return transport === 'sse'
    ? new SSEClientTransport(new URL(url), options)
    : new StreamableHTTPClientTransport(new URL(url), options)
}

/** A server that answers. Close it when nobody needs it: a program of this computer runs as long. */
export class McpConnection {
  readonly #client: Client

  private constructor(client: Client) {
    this.#client = client
  }

  static async open(connection: ResolvedMcpConnection, options: ConnectOptions = {}): Promise<McpConnection> {
    const connect = async (one: ResolvedMcpConnection) => {
      const client = new Client({ name: 'Norvanta', version: '1' }, { capabilities: {} })
      try {
        await client.connect(transportOf(one, options), { timeout: CONNECT_MS, signal: options.signal })
        return new McpConnection(client)
      } catch (error) {
        await client.close().catch(() => {})
        throw error
      }
    }
    try {
      return await connect(connection)
    } catch (error) {
      const isOlder =
        connection.transport === 'http' &&
        error instanceof SdkHttpError &&
        olderServerStatuses.includes(error.status)
      if (!isOlder) throw failureOf(error)
      return connect({ ...connection, transport: 'sse' }).catch(() => {
        throw failureOf(error)
      })
    }
  }

  async listTools(): Promise<readonly ServerTool[]> {
    const found: Tool[] = []
    let cursor: string | undefined
    do {
      const page = await this.#client.listTools(cursor === undefined ? {} : { cursor }, {
        timeout: CONNECT_MS,
      })
      found.push(...page.tools)
      cursor = page.nextCursor
    } while (cursor !== undefined && found.length < MOST_TOOLS)
    return found.slice(0, MOST_TOOLS).map(({ name, description = '', inputSchema, annotations }) => ({
      name,
      description,
      inputSchema,
      isReading: annotations?.readOnlyHint === true,
    }))
  }

  async callTool(
    name: string,
    args: Readonly<Record<string, unknown>>,
    signal?: AbortSignal,
  ): Promise<ReadResult> {
    const result = await this.#client.callTool({ name, arguments: { ...args } }, { timeout: CALL_MS, signal })
    return readableResult(result)
  }

  close(): Promise<void> {
    return this.#client.close()
  }
}
