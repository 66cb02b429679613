import { Addresses } from './chromium/addresses.ts'
import type { Chromium } from './chromium/chromium.ts'
import { SchemeServer } from './chromium/scheme-server.ts'

/** What the parts of one running application share. */
export class Runtime {
  readonly addresses = new Addresses()
  readonly server = new SchemeServer(this.addresses)
  #chromium: Chromium | undefined

  get chromium(): Chromium {
    if (!this.#chromium) throw new Error('The browser runs only after the application is ready')
    return this.#chromium
  }

  set chromium(chromium: Chromium) {
    this.#chromium = chromium
  }

  get isReady(): boolean {
    return this.#chromium !== undefined
  }
}

export const runtime = new Runtime()
