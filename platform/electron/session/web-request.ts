export interface RequestDetails {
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

interface HeaderAnswer {
  readonly cancel?: boolean
  readonly requestHeaders?: Record<string, string | string[]>
}

type Listener = (details: never, answer: (response: HeaderAnswer) => void) => void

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

/** Lets the application change the headers of requests before they are sent. */
export class WebRequest {
  readonly #onChange: () => void
  #handler:
    | { readonly urls: readonly RegExp[]; readonly types?: readonly string[]; readonly listener: Listener }
    | undefined

  constructor(onChange: () => void) {
    this.#onChange = onChange
  }

  onBeforeSendHeaders(filter: Filter, listener: Listener | null): void
  onBeforeSendHeaders(listener: Listener | null): void
  onBeforeSendHeaders(first: Filter | Listener | null, second?: Listener | null): void {
    const listener = typeof first === 'function' ? first : second
    const filter = typeof first === 'object' && first ? first : { urls: ['<all_urls>'] }
    this.#handler = listener
      ? { urls: filter.urls.map(patternOf), ...(filter.types ? { types: filter.types } : {}), listener }
      : undefined
    this.#onChange()
  }

  get isActive(): boolean {
    return this.#handler !== undefined
  }

  /** The headers to send instead, nothing when they stay, or a refusal. */
  headersFor(details: RequestDetails): Promise<HeaderAnswer> | undefined {
    const handler = this.#handler
    if (!handler?.urls.some((pattern) => pattern.test(details.url))) return undefined
    if (handler.types && !handler.types.includes(details.resourceType)) return undefined
    return new Promise((resolve) => handler.listener(details as never, resolve))
  }
}
