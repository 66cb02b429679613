import { EventEmitter } from 'node:events'
import { Addresses } from './chromium/addresses.ts'
import type { Chromium } from './chromium/chromium.ts'
import { SchemeServer } from './chromium/scheme-server.ts'
import type { Desktop } from './desktop/desktop.ts'

interface RuntimeEvents {
  /** A page was created. */
  contents: [contents: object]
  /** A page follows a link that no page can show. */
  link: [url: string]
  /** A page may have the window that it asked for. */
  window: [opener: object, request: { readonly url: string; readonly frameName: string }, options: object]
  'window-created': [window: object]
  'window-closed': [remaining: number]
  'window-focus': [window: object]
  'window-blur': [window: object]
  /** A window was asked to close and stays, and so the application doesn't end. */
  'close-prevented': []
}

interface Started {
  readonly chromium: Chromium
  readonly desktop: Desktop
  /** What pages are told about the browser that shows them. */
  readonly userAgent: { readonly userAgent: string } & Record<string, unknown>
}

/** What the parts of one running application share. */
class Runtime {
  readonly addresses = new Addresses()
  readonly server = new SchemeServer(this.addresses)
  readonly events = new EventEmitter<RuntimeEvents>()
  /** The system as the application's own code sees it. */
  readonly platform = 'win32'
  readonly versions = { node: process.versions.node, electron: '45.8.2', chrome: '' }
  /** The application's folder, as an address that ends with "/". */
  folder = ''
  /** What the application calls its own processes, by their number. */
  readonly serviceNames = new Map<number, string>()
  /** The application's name. */
  name = 'Electron'
  theme: 'light' | 'dark' = 'light'
  /** Opens an address with another program. */
  openExternal: (url: string) => void = () => undefined
  #started: Started | undefined

  start(started: Started): void {
    this.#started = started
  }

  get isReady(): boolean {
    return this.#started !== undefined
  }

  get chromium(): Chromium {
    return this.#now.chromium
  }

  get desktop(): Desktop {
    return this.#now.desktop
  }

  get userAgent(): Started['userAgent'] {
    return this.#now.userAgent
  }

  get #now(): Started {
    if (!this.#started) throw new Error('This can only be used after the application is ready')
    return this.#started
  }
}

export const runtime = new Runtime()
