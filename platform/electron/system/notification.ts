import { EventEmitter } from 'node:events'
import type { ClientInterface, Variant } from 'dbus-next'
import { eventWith } from '../lib/event.ts'
import { desktopBus } from '../lib/session-bus.ts'
import { runtime } from '../runtime.ts'

export interface NotificationOptions {
  readonly title?: string
  readonly body?: string
  readonly silent?: boolean
}

const SERVICE = 'org.freedesktop.Notifications'
/** With which a press on the notification itself is told. */
const PRESS = 'default'

interface Service extends ClientInterface {
  Notify(
    program: string,
    replaced: number,
    icon: string,
    title: string,
    body: string,
    actions: readonly string[],
    hints: Readonly<Record<string, Variant>>,
    timeoutMs: number,
  ): Promise<number>
  CloseNotification(id: number): Promise<void>
}

/** The part of the desktop that shows notifications, and which are shown by their numbers there. */
interface Board {
  readonly service: Service
  readonly shown: Map<number, Notification>
}

const connect = async (): Promise<Board> => {
  const object = await (await desktopBus()).getProxyObject(SERVICE, `/${SERVICE.replaceAll('.', '/')}`)
  const service = object.getInterface<Service>(SERVICE)
  const shown = new Map<number, Notification>()
  // A busy application hears of the notification's number and of the press on it in the same breath.
  const follow = (signal: string, act: (notification: Notification, id: number) => void) =>
    service.on(signal, (id: number) =>
      setImmediate(() => {
        const notification = shown.get(id)
        if (notification) act(notification, id)
      }),
    )
  follow('ActionInvoked', (notification) => notification.emit('click', eventWith({})))
  follow('NotificationClosed', (notification, id) => {
    shown.delete(id)
    notification.emit('close', eventWith({}))
  })
  return { service, shown }
}

let board: Promise<Board> | null = null
const openBoard = (): Promise<Board> => {
  board ??= connect().catch((error: unknown) => {
    // The next one may find it.
    board = null
    throw error
  })
  return board
}

/** Texts may have marks of emphasis there. */
const plain = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** A short text that the desktop shows above all programs, where somebody shows them. */
export class Notification extends EventEmitter {
  title: string
  body: string
  silent: boolean
  #id: Promise<number> | null = null

  constructor({ title = '', body = '', silent = false }: NotificationOptions = {}) {
    super()
    this.title = title
    this.body = body
    this.silent = silent
  }

  static isSupported(): boolean {
    return true
  }

  show(): void {
    this.close()
    this.#id = this.#show()
    this.#id.then(
      () => this.emit('show', eventWith({})),
      (error: Error) => this.emit('failed', eventWith({}), error.message),
    )
  }

  close(): void {
    const id = this.#id
    this.#id = null
    if (id) this.#remove(id).catch(() => undefined)
  }

  async #show(): Promise<number> {
    const { service, shown } = await openBoard()
    const { Variant } = await import('dbus-next')
    const hints = { 'suppress-sound': new Variant('b', this.silent) }
    const actions = [PRESS, this.title]
    const id = await service.Notify(runtime.name, 0, '', this.title, plain(this.body), actions, hints, -1)
    shown.set(id, this)
    return id
  }

  async #remove(id: Promise<number>): Promise<void> {
    const number = await id
    await (await openBoard()).service.CloseNotification(number)
  }
}
