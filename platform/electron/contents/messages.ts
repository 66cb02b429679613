import { eventWith, type Preventable } from '../lib/event.ts'
import { decode, encode } from '../wire/clone.ts'
import type { FromPage, ToPage } from '../wire/messages.ts'
import type { Frames, ScriptContext, WebFrameMain } from './frames.ts'
import { ipcMain } from './ipc-main.ts'
import type { PageLink } from './page-link.ts'

export const preloadWorld = 'norvanta-preload'

/** Requests and messages between the preload scripts of a page and the main process. */
export class Messages {
  readonly #link: PageLink
  readonly #frames: Frames
  readonly #sender: object
  /** Frames whose preload script listens, and messages for frames whose script is still to come. */
  readonly #ready = new Map<WebFrameMain, ScriptContext>()
  readonly #early = new Map<WebFrameMain, ToPage[]>()

  constructor(link: PageLink, frames: Frames, sender: object) {
    this.#link = link
    this.#frames = frames
    this.#sender = sender
  }

  /** `args` is an encoded list. */
  send(frame: WebFrameMain, channel: string, args: string): void {
    const message: ToPage = { type: 'message', channel, args }
    const context = this.#listening(frame)
    if (context) this.#deliver(context, message)
    else this.#early.set(frame, [...(this.#early.get(frame) ?? []), message])
  }

  /** What was sent to a page that has loaded without listening reaches nobody. */
  dropEarly(): void {
    this.#early.clear()
  }

  receive(contextId: unknown, session: string, text: string): void {
    const context = this.#frames.contextOf(contextId, session)
    // A document that has gone can't speak in the name of the one that took its place.
    if (context?.world !== preloadWorld) return
    const message = JSON.parse(text) as FromPage
    const { frame } = context
    if (message.type === 'ready') {
      this.#ready.set(frame, context)
      const early = this.#early.get(frame) ?? []
      this.#early.delete(frame)
      for (const waiting of early) this.#deliver(context, waiting)
      return
    }
    if (message.type === 'find-files') {
      void this.#findFiles(context, message.id, message.count)
      return
    }
    const args = decode(message.args) as unknown[]
    const event = this.#eventFor(frame)
    if (message.type === 'send') ipcMain.emit(message.channel, event, ...args)
    else void this.#answer(context, event, message.channel, message.id, args)
  }

  /** Empty for a file that lies nowhere. */
  async #findFiles(context: ScriptContext, id: number, count: number): Promise<void> {
    const { id: contextId, session } = context
    const pathOf = async (index: number): Promise<string> => {
      const expression = `norvantaFiles[${index}]`
      const { result } = await this.#link.command('Runtime.evaluate', { expression, contextId }, session)
      const { objectId } = result as { objectId?: string }
      const { path } = await this.#link.command('DOM.getFileInfo', { objectId }, session)
      return path as string
    }
    const paths = Array.from({ length: count }, (_, index) => pathOf(index).catch(() => ''))
    this.#deliver(context, { type: 'answer', id, value: encode(await Promise.all(paths)) })
  }

  #eventFor(frame: WebFrameMain): Preventable & object {
    return eventWith({
      type: 'frame',
      sender: this.#sender,
      senderFrame: frame,
      frameId: 0,
      processId: 0,
      ports: [],
      reply: (channel: string, ...args: unknown[]) => this.send(frame, channel, encode(args)),
    })
  }

  async #answer(
    context: ScriptContext,
    event: object,
    channel: string,
    id: number,
    args: readonly unknown[],
  ): Promise<void> {
    let answer: ToPage
    try {
      answer = { type: 'answer', id, value: encode(await ipcMain.answer(channel, event, args)) }
    } catch (error) {
      console.error(`Error occurred in handler for '${channel}':`, error)
      answer = { type: 'failure', id, error: `Error invoking remote method '${channel}': ${error}` }
    }
    this.#deliver(context, answer)
  }

  #listening(frame: WebFrameMain): ScriptContext | undefined {
    const context = this.#ready.get(frame)
    if (!context || this.#frames.contextOf(context.id, context.session) === context) return context
    this.#ready.delete(frame)
    return undefined
  }

  #deliver({ id, session }: ScriptContext, message: ToPage): void {
    this.#link.tell(
      'Runtime.callFunctionOn',
      {
        functionDeclaration: 'function (text) { norvantaDeliver(text) }',
        arguments: [{ value: JSON.stringify(message) }],
        executionContextId: id,
        silent: true,
      },
      session,
    )
  }
}
