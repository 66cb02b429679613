import type { Fields } from '../chromium/connection.ts'
import { runtime } from '../runtime.ts'
import type { Session } from '../session/session.ts'
import { helperPath } from '../wire/helper.ts'
import type { Frames, WebFrameMain } from './frames.ts'
import type { PageEvent, PageLink } from './page-link.ts'

interface PausedRequest {
  readonly requestId: string
  readonly request: {
    readonly url: string
    readonly method: string
    readonly headers: Readonly<Record<string, string>>
    readonly postData?: string
  }
  readonly frameId: string
  readonly resourceType: string
  readonly redirectedRequestId?: string
  readonly responseStatusCode?: number
  readonly responseStatusText?: string
  readonly responseErrorReason?: string
  readonly responseHeaders?: readonly { readonly name: string; readonly value: string }[]
}

/** What the page decides about requests that wait. */
export interface RequestOwner {
  /** False keeps the page where it is. */
  mayNavigate(frame: WebFrameMain, url: string): boolean
  mayRedirect(frame: WebFrameMain, url: string): boolean
  answered(frame: WebFrameMain, status: number, text: string): void
  /** An address that no page can be loaded from. */
  leaves(url: string, frame: WebFrameMain): void
  grant(origin: string, permissions: readonly string[]): Promise<void>
  /** A message of the page's own helper script, which waits for the answer. */
  ask(text: string): string
}

const resourceTypes: Readonly<Record<string, string>> = {
  Stylesheet: 'stylesheet',
  Script: 'script',
  Image: 'image',
  Font: 'font',
  XHR: 'xhr',
  Fetch: 'xhr',
  Media: 'media',
  Ping: 'ping',
  WebSocket: 'webSocket',
}

const isRedirect = (status: number | undefined): boolean =>
  status !== undefined && status >= 300 && status < 400

/** Requests that wait for the application: pages, and those whose headers it wants to see. */
export class Requests {
  readonly #link: PageLink
  readonly #frames: Frames
  readonly #contents: { readonly session: Session }
  readonly #owner: RequestOwner
  #nextId = 1

  constructor(link: PageLink, frames: Frames, contents: { readonly session: Session }, owner: RequestOwner) {
    this.#link = link
    this.#frames = frames
    this.#contents = contents
    this.#owner = owner
  }

  static patterns(session: Session): Fields {
    const documents = ['Request', 'Response'].map((requestStage) => ({
      resourceType: 'Document',
      requestStage,
    }))
    const addresses = session.webRequest.isActive
      ? ['*']
      : [`*${helperPath}`, ...session.protocol.webSchemes.map((scheme) => `${scheme}://*`)]
    const others = addresses.map((urlPattern) => ({ urlPattern, requestStage: 'Request' }))
    return { patterns: [...documents, ...others] }
  }

  handle({ method, params, session }: PageEvent): void {
    if (method !== 'Fetch.requestPaused') return
    const paused = params as unknown as PausedRequest
    this.#decide(paused, session).catch(() => {
      // Whatever went wrong in a handler, the request must not hang.
      this.#link.tell('Fetch.continueRequest', { requestId: paused.requestId }, session)
    })
  }

  async #decide(paused: PausedRequest, session: string): Promise<void> {
    const { requestId, request, resourceType } = paused
    const tell = (method: string, fields: Fields = {}) =>
      this.#link.tell(method, { requestId, ...fields }, session)
    const abort = () => tell('Fetch.failRequest', { errorReason: 'Aborted' })
    const frame = this.#frames.get(paused.frameId) ?? this.#frames.main
    const isAnswer = paused.responseStatusCode !== undefined || paused.responseErrorReason !== undefined

    if (request.url.endsWith(helperPath)) {
      const body = Buffer.from(this.#owner.ask(request.postData ?? '')).toString('base64')
      tell('Fetch.fulfillRequest', { responseCode: 200, body })
      return
    }
    if (isAnswer) {
      const target = isRedirect(paused.responseStatusCode) ? this.#redirectTarget(paused) : undefined
      if (target && !/^https?:/i.test(target)) {
        this.#owner.leaves(target, frame)
        abort()
        return
      }
      if (!target && paused.responseStatusCode !== undefined)
        this.#owner.answered(frame, paused.responseStatusCode, paused.responseStatusText ?? '')
      tell('Fetch.continueRequest')
      return
    }
    const url = runtime.addresses.fromBrowser(request.url)
    if (resourceType === 'Document') {
      const allowed = paused.redirectedRequestId
        ? this.#owner.mayRedirect(frame, url)
        : this.#owner.mayNavigate(frame, url)
      if (!allowed) {
        abort()
        return
      }
      await this.#givePermissions(request.url, url, frame)
    }
    const { webRequest, protocol } = this.#contents.session
    const answer = await webRequest.ask({
      id: this.#nextId++,
      url,
      method: request.method,
      resourceType:
        resourceType === 'Document'
          ? frame === this.#frames.main
            ? 'mainFrame'
            : 'subFrame'
          : (resourceTypes[resourceType] ?? 'other'),
      referrer: request.headers.Referer ?? '',
      timestamp: Date.now(),
      requestHeaders: { ...request.headers },
    })
    if (answer.cancel) {
      tell('Fetch.failRequest', { errorReason: 'BlockedByClient' })
      return
    }
    const headers =
      answer.requestHeaders &&
      Object.entries(answer.requestHeaders).flatMap(([name, values]) =>
        [values].flat().map((value) => ({ name, value })),
      )
    const standIn = protocol.standInFor(url)
    tell('Fetch.continueRequest', { ...(headers && { headers }), ...(standIn && { url: standIn }) })
  }

  #redirectTarget({ request, responseHeaders = [] }: PausedRequest): string | undefined {
    const location = responseHeaders.find(({ name }) => name.toLowerCase() === 'location')?.value
    return location && URL.canParse(location, request.url) ? new URL(location, request.url).href : undefined
  }

  async #givePermissions(browserUrl: string, url: string, frame: WebFrameMain): Promise<void> {
    const origin = new URL(browserUrl).origin
    const isMainFrame = frame === this.#frames.main
    const asker = { contents: this.#contents, url, isMainFrame }
    const permissions = await this.#contents.session.permissions.newlyGranted(
      asker,
      runtime.addresses.fromBrowser(origin),
    )
    if (!permissions || !isMainFrame) return
    await this.#owner.grant(origin, permissions)
  }
}
