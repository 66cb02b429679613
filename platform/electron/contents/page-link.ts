import type { Connection, Fields } from '../chromium/connection.ts'

export interface PageEvent {
  readonly method: string
  readonly params: Fields
  /** The session that tells it: the page's own or that of a frame that runs in a process of its own. */
  readonly session: string
}

interface AttachedFrame {
  readonly sessionId: string
  readonly targetInfo: { readonly type: string; readonly targetId: string }
}

/** What holds for a page whatever process shows it. */
type Settings = ReadonlyMap<string, readonly [method: string, params: Fields]>

/**
 * One page's side of the debugging pipe. Frames of other sites run in processes of their own with a session
 * each; a setting is kept and applied to all of them, also to those that come later, before they run.
 */
export class PageLink {
  readonly #connection: Connection
  readonly #sessions = new Map<string, () => void>()
  readonly #settings = new Map<string, readonly [string, Fields]>()
  readonly #listener: (event: PageEvent) => void
  readonly session: string

  constructor(connection: Connection, session: string, listener: (event: PageEvent) => void) {
    this.#connection = connection
    this.#listener = listener
    this.session = session
    this.#listen(session)
  }

  /** Prepares the page and lets it run. */
  async start(settings: Settings): Promise<void> {
    for (const [name, setting] of settings) this.#settings.set(name, setting)
    await this.#prepare(this.session)
  }

  set(name: string, method: string, params: Fields): void {
    this.#settings.set(name, [method, params])
    for (const session of this.#sessions.keys())
      this.#connection.send(method, params, session).catch(() => undefined)
  }

  command(method: string, params: Fields = {}, session = this.session): Promise<Fields> {
    return this.#connection.send(method, params, session)
  }

  /** For commands whose answer nobody needs, about pages that may have gone. */
  tell(method: string, params: Fields = {}, session = this.session): void {
    this.#connection.send(method, params, session).catch(() => undefined)
  }

  /** Called when the page's process has crashed; the next one may use the same session. */
  abandon(): void {
    this.#connection.abandon(this.session)
  }

  end(): void {
    for (const stop of this.#sessions.values()) stop()
    this.#sessions.clear()
  }

  #listen(session: string): void {
    const stop = this.#connection.listen(session, ({ method, params }) => {
      if (method === 'Target.attachedToTarget') this.#attach(params as unknown as AttachedFrame)
      else if (method === 'Target.detachedFromTarget') this.#detach(params.sessionId as string)
      this.#listener({ method, params, session })
    })
    this.#sessions.set(session, stop)
  }

  #attach({ sessionId, targetInfo }: AttachedFrame): void {
    if (targetInfo.type !== 'iframe') {
      this.tell('Runtime.runIfWaitingForDebugger', {}, sessionId)
      return
    }
    this.#listen(sessionId)
    this.#prepare(sessionId).catch(() => undefined)
  }

  #detach(session: string): void {
    this.#sessions.get(session)?.()
    this.#sessions.delete(session)
  }

  async #prepare(session: string): Promise<void> {
    await Promise.all(
      [
        ...this.#settings.values(),
        ['Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }] as const,
        ['Runtime.runIfWaitingForDebugger', {}] as const,
      ].map(([method, params]) => this.#connection.send(method, params, session)),
    )
  }
}
