interface RequestDetails {
  readonly id: number
  readonly url: string
  readonly method: string
  readonly resourceType: string
  readonly referrer: string
  readonly timestamp: number
  readonly requestHeaders: Record<string, string>
}

interface Filter {
  readonly urls: readonly string[]
  readonly types?: readonly string[]
}

interface Answer {
  readonly cancel?: boolean
  readonly requestHeaders?: Record<string, string | string[]>
}

type Listener = (details: never, answer: (response: Answer) => void) => void

/** A match pattern such as `*://*.example.com/*` as an expression. */
const patternOf = (pattern: string): RegExp => {
  if (pattern === '<all_urls>') return /^/
  const parts = /^(\*|[a-z][a-z0-9+.-]*):\/\/([^/]*)(\/.*)?$/i.exec(pattern)
  if (!parts) throw new TypeError(`Invalid url pattern ${pattern}`)
  const [, scheme = '*', host = '*', path = '/*'] = parts
  const escaped = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*')
  const schemes = scheme === '*' ? '(?:https?|wss?)' : escaped(scheme)
  const hosts = host.startsWith('*.')
    ? `(?:[^/]*\\.)?${escaped(host.slice(2))}`
    : escaped(host).replace('.*', '[^/]*')
  return new RegExp(`^${schemes}://${hosts}(?::\\d+)?${escaped(path)}$`, 'i')
}

/** One moment of a request at which the application has a say. */
class Moment {
  #handler:
    | { readonly filter: Filter; readonly urls: readonly RegExp[]; readonly listener: Listener }
    | undefined

  get isActive(): boolean {
    return this.#handler !== undefined
  }

  set(first: Filter | Listener | null, second?: Listener | null): void {
    const listener = typeof first === 'function' ? first : second
    const filter = typeof first === 'object' && first ? first : { urls: ['<all_urls>'] }
    this.#handler = listener ? { filter, urls: filter.urls.map(patternOf), listener } : undefined
  }

  async ask(details: RequestDetails): Promise<Answer> {
    const handler = this.#handler
    if (!handler?.urls.some((pattern) => pattern.test(details.url))) return {}
    if (handler.filter.types && !handler.filter.types.includes(details.resourceType)) return {}
    return new Promise((resolve) => handler.listener(details as never, resolve))
  }
}

/** Lets the application refuse requests, and change the headers of others before they are sent. */
export class WebRequest {
  readonly #onChange: () => void
  readonly #beforeRequest = new Moment()
  readonly #beforeSendHeaders = new Moment()

  constructor(onChange: () => void) {
    this.#onChange = onChange
  }

  onBeforeRequest(filter: Filter, listener: Listener | null): void
  onBeforeRequest(listener: Listener | null): void
  onBeforeRequest(first: Filter | Listener | null, second?: Listener | null): void {
    this.#beforeRequest.set(first, second)
    this.#onChange()
  }

  onBeforeSendHeaders(filter: Filter, listener: Listener | null): void
  onBeforeSendHeaders(listener: Listener | null): void
  onBeforeSendHeaders(first: Filter | Listener | null, second?: Listener | null): void {
    this.#beforeSendHeaders.set(first, second)
    this.#onChange()
  }

  get isActive(): boolean {
    return this.#beforeRequest.isActive || this.#beforeSendHeaders.isActive
  }

  /** A refusal, the headers to send instead, or nothing when all stays as it is. */
  async ask(details: RequestDetails): Promise<Answer> {
    const { cancel } = await this.#beforeRequest.ask(details)
    return cancel ? { cancel } : this.#beforeSendHeaders.ask(details)
  }
}
