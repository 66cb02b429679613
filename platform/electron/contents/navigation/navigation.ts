import type { EventEmitter } from 'node:events'
import type { Addresses } from '../../chromium/addresses.ts'
import { aborted, type NetError, netErrorOf } from '../../chromium/net-errors.ts'
import { eventWith } from '../../lib/event.ts'
import { isPlaceholder } from '../../wire/placeholder.ts'
import type { Frames, WebFrameMain } from '../frames.ts'
import type { PageEvent } from '../page-link.ts'

interface StartedNavigation {
  readonly frameId: string
  readonly url: string
  readonly loaderId: string
  readonly navigationType: string
}

interface CommittedFrame {
  readonly id: string
  readonly loaderId: string
  readonly unreachableUrl?: string
}

/** One document on its way or in its place; the browser names it by its loader. */
interface Load {
  readonly loader: string
  readonly failure?: NetError
}

/** Turns what the browser tells about loading into the events that applications know. */
export class Navigation {
  readonly #emitter: EventEmitter
  readonly #frames: Frames
  readonly #addresses: Addresses
  /** The document that was asked for and hasn't come, and the one that is there. */
  #pending: Load | undefined
  #current: Load = { loader: '' }
  #pendingUrl: string | undefined
  #unstarted = 0
  #status = { code: 0, text: '' }
  #isLoading = false
  /** Frames whose page asked for a navigation that hasn't been decided. */
  readonly #requested = new Set<string>()
  /** The empty page that every window starts with is nobody's business. */
  #isPlaceholder = true

  constructor(emitter: EventEmitter, frames: Frames, addresses: Addresses) {
    this.#emitter = emitter
    this.#frames = frames
    this.#addresses = addresses
  }

  get isLoading(): boolean {
    return this.#isLoading
  }

  get hasPage(): boolean {
    return !this.#isPlaceholder
  }

  get url(): string {
    return this.#pendingUrl ?? (this.#isPlaceholder ? '' : this.#frames.main.url)
  }

  /** Whether the page itself, by a link or a script, wants to go where the frame is going. */
  takeRequest(frame: WebFrameMain): boolean {
    return this.#requested.delete(frame.frameToken)
  }

  /** Loads that the application asked for start one after another; the answer is how many are before this one. */
  takeTurn(): number {
    return this.#unstarted++
  }

  giveTurnBack(): void {
    this.#unstarted = Math.max(0, this.#unstarted - 1)
  }

  /** The application asked for an address; until the answer is known it counts as the page's. */
  expect(url: string): void {
    this.#pendingUrl = url
  }

  /** The answer to the main frame's request, redirects included. */
  setStatus(code: number, text: string): void {
    this.#status = { code, text }
  }

  redirect(frame: WebFrameMain, url: string): boolean {
    const isMainFrame = frame === this.#frames.main
    const event = () => eventWith({ url, isSameDocument: false, isMainFrame, frame })
    const will = event()
    this.#emitter.emit('will-redirect', will, url, false, isMainFrame)
    if (will.defaultPrevented) return false
    this.#emitter.emit('did-redirect-navigation', event(), url, false, isMainFrame)
    return true
  }

  handle({ method, params, session }: PageEvent): void {
    const isMain = session === this.#frames.main.session
    switch (method) {
      case 'Page.frameRequestedNavigation':
        if (params.disposition === 'currentTab') this.#requested.add(params.frameId as string)
        break
      case 'Page.frameStartedNavigating':
        this.#start(params as unknown as StartedNavigation)
        break
      case 'Network.loadingFailed':
        if (params.requestId === this.#pending?.loader) this.#fail(netErrorOf(params.errorText as string))
        break
      case 'Page.frameNavigated':
        this.#commit(params.frame as CommittedFrame)
        break
      case 'Page.navigatedWithinDocument': {
        const isMainFrame = params.frameId === this.#frames.main.frameToken
        if (isMainFrame) this.#pendingUrl = undefined
        const url = this.#addresses.fromBrowser(params.url as string)
        this.#emitter.emit('did-navigate-in-page', eventWith({}), url, isMainFrame, 0, 0)
        break
      }
      case 'Page.lifecycleEvent':
        // Only of the document that is there now: one that is gone may still have something to tell.
        if (isMain && params.loaderId === this.#current.loader && !this.#current.failure)
          this.#advance(params.name as string)
        break
      case 'Page.frameStoppedLoading':
        if (params.frameId === this.#frames.main.frameToken) this.#stop()
        break
    }
  }

  #advance(phase: string): void {
    if (phase === 'DOMContentLoaded') this.#emitter.emit('dom-ready', eventWith({}))
    if (phase !== 'load') return
    this.#emitter.emit('did-frame-finish-load', eventWith({}), true, 0, 0)
    this.#emitter.emit('did-finish-load')
  }

  #start(info: StartedNavigation): void {
    const frame = this.#frames.get(info.frameId)
    const url = this.#addresses.fromBrowser(info.url)
    if (!frame || isPlaceholder(url)) return
    const isMainFrame = frame === this.#frames.main
    const isSameDocument = /same/i.test(info.navigationType)
    if (isMainFrame) this.giveTurnBack()
    if (isMainFrame && !isSameDocument) {
      this.#pending = { loader: info.loaderId }
      if (!this.#isLoading) {
        this.#isLoading = true
        this.#emitter.emit('did-start-loading')
      }
    }
    const event = eventWith({ url, isSameDocument, isMainFrame, frame })
    this.#emitter.emit('did-start-navigation', event, url, isSameDocument, isMainFrame, 0, 0)
  }

  #fail(failure: NetError): void {
    const { code, name } = failure
    const url = this.#pendingUrl ?? this.#frames.main.url
    // A page that fails is followed by the browser's own page about it; one that gave way leaves things as they were.
    const isAborted = code === aborted.code
    this.#pending = isAborted ? undefined : { loader: this.#pending?.loader ?? '', failure }
    if (isAborted) this.#pendingUrl = undefined
    this.#emitter.emit('did-fail-provisional-load', eventWith({}), code, name, url, true, 0, 0)
    if (isAborted) this.#stop()
  }

  #commit({ id, loaderId, unreachableUrl }: CommittedFrame): void {
    const frame = this.#frames.get(id)
    if (!frame || isPlaceholder(frame.url)) return
    const { url } = frame
    if (frame !== this.#frames.main) {
      if (!unreachableUrl) this.#emitter.emit('did-frame-navigate', eventWith({}), url, 0, '', false, 0, 0)
      return
    }
    const failure = unreachableUrl ? (this.#pending?.failure ?? netErrorOf('ERR_FAILED')) : undefined
    this.#current = { loader: loaderId, ...(failure ? { failure } : {}) }
    if (this.#pending?.loader === loaderId || !this.#pending) {
      this.#pending = undefined
      this.#pendingUrl = undefined
    }
    this.#isPlaceholder = false
    if (failure) {
      this.#emitter.emit('did-fail-load', eventWith({}), failure.code, failure.name, url, true, 0, 0)
      return
    }
    const { code, text } = this.#status
    this.#emitter.emit('did-navigate', eventWith({}), url, code, text)
    this.#emitter.emit('did-frame-navigate', eventWith({}), url, code, text, true, 0, 0)
  }

  #stop(): void {
    // The end of a document that something newer is about to replace is not the end of loading.
    if (!this.#isLoading || this.#pending) return
    this.#isLoading = false
    this.#emitter.emit('did-stop-loading')
  }
}
