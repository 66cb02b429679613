import type { Addresses } from '../chromium/addresses.ts'
import type { Fields } from '../chromium/connection.ts'
import type { PageEvent } from './page-link.ts'

/** What a frame asks of the page that it belongs to. */
export interface FrameOwner {
  send(frame: WebFrameMain, channel: string, args: readonly unknown[]): void
  evaluate(frame: WebFrameMain, code: string): Promise<unknown>
}

/** A frame of a page, as the browser knows it, whatever its scripts say. */
export class WebFrameMain {
  readonly #owner: FrameOwner
  readonly frameToken: string
  readonly parent: WebFrameMain | null
  readonly children = new Set<WebFrameMain>()
  session: string
  url = ''
  origin = 'null'
  name = ''
  detached = false

  constructor(owner: FrameOwner, id: string, parent: WebFrameMain | null, session: string) {
    this.#owner = owner
    this.frameToken = id
    this.parent = parent
    this.session = session
  }

  get top(): WebFrameMain | null {
    return this.parent ? this.parent.top : this
  }

  get frames(): WebFrameMain[] {
    return [...this.children]
  }

  get framesInSubtree(): WebFrameMain[] {
    return [this, ...this.frames.flatMap((frame) => frame.framesInSubtree)]
  }

  isDestroyed(): boolean {
    return this.detached
  }

  send(channel: string, ...args: unknown[]): void {
    this.#owner.send(this, channel, args)
  }

  executeJavaScript(code: string): Promise<unknown> {
    return this.#owner.evaluate(this, code)
  }
}

interface BrowserFrame {
  readonly id: string
  readonly url: string
  readonly urlFragment?: string
  readonly unreachableUrl?: string
  readonly securityOrigin: string
  readonly name?: string
}

export interface ScriptContext {
  readonly id: number
  readonly session: string
  readonly world: string
  readonly frame: WebFrameMain
}

/** The frames of a page and the worlds in which scripts run in them. */
export class Frames {
  readonly #owner: FrameOwner
  readonly #addresses: Addresses
  readonly #frames = new Map<string, WebFrameMain>()
  readonly #contexts = new Map<string, ScriptContext>()
  readonly main: WebFrameMain

  constructor(owner: FrameOwner, addresses: Addresses, mainId: string, session: string) {
    this.#owner = owner
    this.#addresses = addresses
    this.main = new WebFrameMain(owner, mainId, null, session)
    this.#frames.set(mainId, this.main)
  }

  get(id: unknown): WebFrameMain | undefined {
    return this.#frames.get(id as string)
  }

  contextOf(id: unknown, session: string): ScriptContext | undefined {
    return this.#contexts.get(`${session} ${id}`)
  }

  contextIn(frame: WebFrameMain, world: string): ScriptContext | undefined {
    for (const context of this.#contexts.values())
      if (context.frame === frame && context.world === world) return context
    return undefined
  }

  contextsOf(world: string): ScriptContext[] {
    return [...this.#contexts.values()].filter((context) => context.world === world)
  }

  handle({ method, params, session }: PageEvent): void {
    switch (method) {
      case 'Page.frameAttached':
        this.#add(params.frameId as string, params.parentFrameId as string, session)
        break
      case 'Page.frameDetached':
        if (params.reason !== 'swap') this.#remove(params.frameId as string)
        break
      case 'Page.frameNavigated':
        this.#navigate(params.frame as BrowserFrame & { parentId?: string }, session)
        break
      case 'Page.navigatedWithinDocument': {
        const frame = this.get(params.frameId)
        if (frame) frame.url = this.#addresses.fromBrowser(params.url as string)
        break
      }
      case 'Runtime.executionContextCreated':
        this.#addContext(params.context as Fields, session)
        break
      case 'Runtime.executionContextDestroyed':
        this.#contexts.delete(`${session} ${params.executionContextId}`)
        break
      case 'Inspector.targetCrashed':
      case 'Runtime.executionContextsCleared':
        this.#forget((context) => context.session === session)
        break
      case 'Target.detachedFromTarget':
        this.#forget((context) => context.session === params.sessionId)
        break
    }
  }

  #add(id: string, parentId: string, session: string): WebFrameMain | undefined {
    const known = this.#frames.get(id)
    const parent = this.#frames.get(parentId)
    if (known || !parent) return known
    const frame = new WebFrameMain(this.#owner, id, parent, session)
    this.#frames.set(id, frame)
    parent.children.add(frame)
    return frame
  }

  #remove(id: string): void {
    const frame = this.#frames.get(id)
    if (!frame || frame === this.main) return
    for (const child of frame.framesInSubtree) {
      child.detached = true
      this.#frames.delete(child.frameToken)
      this.#forget((context) => context.frame === child)
    }
    frame.parent?.children.delete(frame)
  }

  #navigate(info: BrowserFrame & { parentId?: string }, session: string): void {
    const frame = this.#frames.get(info.id) ?? this.#add(info.id, info.parentId ?? '', session)
    if (!frame) return
    for (const child of frame.frames) this.#remove(child.frameToken)
    frame.session = session
    frame.url = this.#addresses.fromBrowser(info.unreachableUrl ?? info.url + (info.urlFragment ?? ''))
    frame.origin = info.securityOrigin === '://' ? 'null' : this.#addresses.fromBrowser(info.securityOrigin)
    frame.name = info.name ?? ''
  }

  #addContext(info: Fields, session: string): void {
    const frame = this.get((info.auxData as { frameId?: string } | undefined)?.frameId)
    if (!frame) return
    const id = info.id as number
    this.#contexts.set(`${session} ${id}`, { id, session, world: info.name as string, frame })
  }

  #forget(matches: (context: ScriptContext) => boolean): void {
    for (const [key, context] of this.#contexts) if (matches(context)) this.#contexts.delete(key)
  }
}
