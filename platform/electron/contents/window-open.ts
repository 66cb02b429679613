import type { Fields } from '../chromium/connection.ts'
import { runtime } from '../runtime.ts'

export interface OpenRequest {
  readonly url: string
  readonly frameName: string
  readonly features: string
  readonly disposition: 'default' | 'foreground-tab' | 'background-tab' | 'new-window' | 'other'
  readonly referrer: { readonly url: string; readonly policy: string }
}

interface OpenAnswer {
  readonly action: 'allow' | 'deny'
  readonly overrideBrowserWindowOptions?: object
}

export type OpenHandler = (details: never) => OpenAnswer

/**
 * Pages that want a window of their own. The window that the browser opens for them is closed before it is
 * seen; an allowed one is an ordinary window of the application, without a tie to the page that asked.
 */
export class OpenedWindows {
  readonly #opener: { getURL(): string }
  handler: OpenHandler | undefined

  constructor(opener: { getURL(): string }) {
    this.#opener = opener
  }

  ask(params: Fields): void {
    const features = (params.windowFeatures as readonly string[] | undefined) ?? []
    const isPopup = features.some((feature) => /^(width|height|popup)/.test(feature))
    const request: OpenRequest = {
      url: runtime.addresses.fromBrowser(params.url as string),
      frameName: (params.windowName as string | undefined)?.replace(/^_blank$/, '') ?? '',
      features: isPopup ? features.join(',') : '',
      disposition: isPopup
        ? 'new-window'
        : params.disposition === 'newTab'
          ? 'background-tab'
          : 'foreground-tab',
      referrer: { url: this.#opener.getURL(), policy: 'strict-origin-when-cross-origin' },
    }
    const answer = (this.handler as ((details: OpenRequest) => OpenAnswer) | undefined)?.(request)
    if (answer?.action === 'deny') return
    runtime.events.emit('window', this.#opener, request, answer?.overrideBrowserWindowOptions ?? {})
  }
}
