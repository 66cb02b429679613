import type { EventEmitter } from 'node:events'
import { eventWith } from '../../lib/event.ts'
import { runtime } from '../../runtime.ts'
import type { Session } from '../../session/session.ts'
import type { Frames, WebFrameMain } from '../frames.ts'
import type { PageLink } from '../page-link.ts'
import type { Navigation } from './navigation.ts'

/** Asks the application where a page may go, and whether it may stay. */
export class Departures {
  readonly #contents: EventEmitter & { readonly session: Session }
  readonly #link: PageLink
  readonly #frames: Frames
  readonly #navigation: Navigation

  constructor(
    contents: EventEmitter & { readonly session: Session },
    link: PageLink,
    frames: Frames,
    navigation: Navigation,
  ) {
    this.#contents = contents
    this.#link = link
    this.#frames = frames
    this.#navigation = navigation
  }

  /** Only what the page wants is asked about, not what the application loads itself. */
  mayNavigate(frame: WebFrameMain, url: string): boolean {
    return !this.#navigation.takeRequest(frame) || this.#allows(frame, url)
  }

  /** A link that no page can show: the application's own schemes come back to it, others leave for the system. */
  async leave(url: string, frame: WebFrameMain): Promise<void> {
    if (!this.#allows(frame, url)) return
    const isMainFrame = frame === this.#frames.main
    const asker = { contents: this.#contents, url: frame.url, isMainFrame }
    if (await this.#contents.session.permissions.ask(asker, 'openExternal', { externalURL: url }))
      runtime.events.emit('link', url)
  }

  /** A page that wants to stay is left only when the application says so; nobody is asked. */
  decideUnload(): void {
    const event = eventWith({})
    this.#contents.emit('will-prevent-unload', event)
    if (!event.defaultPrevented) {
      this.#contents.emit('-stays')
      runtime.events.emit('close-prevented')
    }
    this.#link.tell('Page.handleJavaScriptDialog', { accept: event.defaultPrevented })
  }

  #allows(frame: WebFrameMain, url: string): boolean {
    const isMainFrame = frame === this.#frames.main
    const event = eventWith({ url, isMainFrame, isSameDocument: false, frame, initiator: frame })
    this.#contents.emit('will-frame-navigate', event)
    if (isMainFrame && !event.defaultPrevented)
      this.#contents.emit('will-navigate', event, url, false, true, 0, 0)
    return !event.defaultPrevented
  }
}
