import { EventEmitter } from 'node:events'

type Handler = (event: never, ...args: never[]) => unknown

/** Requests and messages of the pages, by channel. */
export class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, { handler: Handler; once: boolean }>()

  handle(channel: string, handler: Handler): void {
    this.#add(channel, handler, false)
  }

  handleOnce(channel: string, handler: Handler): void {
    this.#add(channel, handler, true)
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel)
  }

  #add(channel: string, handler: Handler, once: boolean): void {
    if (typeof handler !== 'function')
      throw new TypeError(`Expected handler to be a function, but found type '${typeof handler}'`)
    if (this.#handlers.has(channel))
      throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.#handlers.set(channel, { handler, once })
  }

  async answer(channel: string, event: object, args: readonly unknown[]): Promise<unknown> {
    const entry = this.#handlers.get(channel)
    if (!entry) throw new Error(`No handler registered for '${channel}'`)
    if (entry.once) this.#handlers.delete(channel)
    return await (entry.handler as (event: object, ...args: readonly unknown[]) => unknown)(event, ...args)
  }
}

export const ipcMain = new IpcMain()
