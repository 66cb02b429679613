import type { McpConnection, NoteProgram, ReadResult, ServerTool } from '#main/mcp-client'
import type { CallHost } from '../tools/index.ts'

/** People wait for it before their run begins. */
const CONNECT_MS = 20_000

export interface LinkParts {
  readonly callHost: CallHost
  readonly noteProgram: NoteProgram
  /** The end of the run, after which nothing is connected any more. */
  readonly over: AbortSignal
  /** The longest that a call may take without a sign of the server. */
  readonly callTimeoutMs?: number
}

interface Line {
  readonly connection: Promise<McpConnection>
  calls: number
}

/** One connector of a run. What goes wrong with it costs the call that met it, and the next one finds it afresh. */
export class ServerLink {
  readonly #id: string
  readonly #parts: LinkParts
  readonly #lines = new Set<Line>()
  #current: Line | null = null

  constructor(id: string, parts: LinkParts) {
    this.#id = id
    this.#parts = parts
  }

  listTools(): Promise<readonly ServerTool[]> {
    return this.#use((connection) => connection.listTools())
  }

  call(name: string, args: Readonly<Record<string, unknown>>, signal: AbortSignal): Promise<ReadResult> {
    const wanted = AbortSignal.any([signal, this.#parts.over])
    return this.#use((connection) => connection.callTool(name, args, wanted))
  }

  /** A program of this computer ends with everything that it has started. */
  async close(): Promise<void> {
    await Promise.all([...this.#lines].map((line) => this.#end(line)))
  }

  async #use<Result>(work: (connection: McpConnection) => Promise<Result>): Promise<Result> {
    this.#current ??= this.#open()
    const line = this.#current
    line.calls++
    try {
      return await work(await line.connection)
    } catch (error) {
      if (this.#current === line) this.#current = null
      throw error
    } finally {
      line.calls--
      // Others may still get their answer there.
      if (this.#current !== line && line.calls === 0) await this.#end(line)
    }
  }

  #open(): Line {
    const line = { connection: this.#connect(), calls: 0 }
    this.#lines.add(line)
    return line
  }

  async #end(line: Line): Promise<void> {
    this.#lines.delete(line)
    if (this.#current === line) this.#current = null
    await line.connection.then((connection) => connection.close()).catch(() => {})
  }

  async #connect(): Promise<McpConnection> {
    const { callHost, noteProgram, over, callTimeoutMs } = this.#parts
    over.throwIfAborted()
    const id = this.#id
    const config = await callHost('reach-connector', id)
    if (!config) throw new Error('It is switched off, or lacks a key or a sign-in.')
    // Most runs need no connector, and the protocol takes a while to load.
    const { McpConnection } = await import('#main/mcp-client')
    return McpConnection.open(config, {
      noteProgram,
      signal: over,
      timeoutMs: CONNECT_MS,
      ...(callTimeoutMs !== undefined && { callTimeoutMs }),
      ...(config.isSignedIn && {
        tokens: {
          current: () => callHost('get-connector-token', id),
          renew: (refused) => callHost('get-connector-token', id, refused),
        },
      }),
    })
  }
}
