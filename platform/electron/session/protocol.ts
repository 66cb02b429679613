import { randomUUID } from 'node:crypto'
import type { SchemeHandler } from '../chromium/scheme-server.ts'
import { runtime } from '../runtime.ts'

interface CustomScheme {
  readonly scheme: string
  readonly privileges?: {
    readonly standard?: boolean
    readonly secure?: boolean
    readonly bypassCSP?: boolean
    readonly allowServiceWorkers?: boolean
    readonly supportFetchAPI?: boolean
    readonly corsEnabled?: boolean
    readonly stream?: boolean
    readonly codeCache?: boolean
  }
}

const webSchemes = ['http', 'https']

/**
 * Who answers the requests of a session's pages, by the scheme of the address. Schemes of the application's own
 * are served to every session; all of them are standard and secure, as web pages need them.
 */
export class Protocol {
  readonly #onChange: () => void
  /** The names under which our server knows who answers for the web. */
  readonly #web = new Map<string, string>()

  constructor(onChange: () => void) {
    this.#onChange = onChange
  }

  /** Schemes of the web whose requests never leave this computer. */
  get webSchemes(): readonly string[] {
    return [...this.#web.keys()]
  }

  registerSchemesAsPrivileged(schemes: CustomScheme[]): void {
    if (runtime.isReady)
      throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
    for (const { scheme } of schemes) runtime.addresses.register(scheme)
  }

  handle(scheme: string, handler: SchemeHandler): void {
    const { server, addresses } = runtime
    if (server.handlers.has(scheme) || this.#web.has(scheme))
      throw new Error(`Failed to register protocol: ${scheme}`)
    if (webSchemes.includes(scheme)) {
      const name = randomUUID()
      this.#web.set(scheme, name)
      server.handlers.set(name, handler)
      this.#onChange()
      return
    }
    if (!addresses.schemes.includes(scheme))
      throw new Error(`The scheme ${scheme} must be registered as privileged before the application is ready`)
    server.handlers.set(scheme, handler)
  }

  unhandle(scheme: string): void {
    if (!runtime.server.handlers.delete(this.#web.get(scheme) ?? scheme))
      throw new Error(`Failed to unregister protocol: ${scheme}`)
    if (this.#web.delete(scheme)) this.#onChange()
  }

  isProtocolHandled(scheme: string): boolean {
    return runtime.server.handlers.has(scheme) || [...webSchemes, 'file', 'data', 'blob'].includes(scheme)
  }

  /** Where our own server answers in the place of this address. */
  standInFor(url: string): string | undefined {
    const name = this.#web.get(url.slice(0, url.indexOf(':')))
    return name && runtime.server.standIn(name, url)
  }
}
