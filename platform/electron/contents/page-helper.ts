import type { EventEmitter } from 'node:events'
import { eventWith } from '../lib/event.ts'
import { runtime } from '../runtime.ts'
import type { HelperMessage, PaintedArea } from '../wire/helper.ts'
import type { Frames } from './frames.ts'
import type { Keys } from './keys.ts'
import type { Departures } from './navigation/departures.ts'
import type { PageLink } from './page-link.ts'
import { helperWorld } from './page-settings.ts'

/** What happens to a window by way of the page in it. */
export interface HelperHost {
  startMove(x: number, y: number): void
  toggleMaximized(): void
  /** Given by a see-through window, which shows only these parts of the page. */
  setPainted?(areas: readonly PaintedArea[]): void
}

interface Parts {
  readonly link: PageLink
  readonly frames: Frames
  readonly keys: Keys
  readonly departures: Departures
}

/** Passes on what the helper script in every document tells about its page. */
export class PageHelper {
  readonly #emitter: EventEmitter
  readonly #host: HelperHost
  readonly #parts: Parts
  #title = ''

  constructor(emitter: EventEmitter, host: HelperHost, parts: Parts) {
    this.#emitter = emitter
    this.#host = host
    this.#parts = parts
  }

  get title(): string {
    return this.#title
  }

  /** The page has gone, and the next one may have no title. */
  forget(): void {
    this.#title = ''
  }

  receive(contextId: unknown, session: string, text: string): void {
    const { link, frames, keys, departures } = this.#parts
    const context = frames.contextOf(contextId, session)
    if (context?.world !== helperWorld) return
    const message = JSON.parse(text) as HelperMessage
    switch (message.type) {
      case 'ready':
        keys.followIn(context)
        if (this.#host.setPainted && context.frame === frames.main)
          link.tell(
            'Runtime.evaluate',
            { expression: 'norvantaTellPainted()', contextId: context.id },
            session,
          )
        break
      case 'icons':
        this.#emitter.emit(
          'page-favicon-updated',
          eventWith({}),
          message.urls.map((url) => runtime.addresses.fromBrowser(url)),
        )
        break
      case 'key':
        if (!keys.isTaken(message.input)) void keys.giveBack(context, message)
        break
      case 'title':
        this.#title = message.title
        this.#emitter.emit('page-title-updated', eventWith({}), message.title, message.title !== '')
        break
      case 'leave':
        void departures.leave(message.url, context.frame)
        break
      case 'move':
        this.#host.startMove(message.x, message.y)
        break
      case 'maximize':
        this.#host.toggleMaximized()
        break
      case 'painted':
        this.#host.setPainted?.(message.areas)
        break
      case 'context-menu':
        this.#emitter.emit('context-menu', eventWith({}), { ...message.place, frame: context.frame })
        break
    }
  }
}
