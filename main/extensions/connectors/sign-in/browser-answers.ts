import { once } from 'node:events'
import { createServer } from 'node:http'
import { createLogger } from '#main/node'
import { timeLimit } from '#shared/lib'
import { i18n } from '#shared/localization'
import { color } from '#shared/theme'

const logger = createLogger('[mcpOauth]:')

/** How long people may take in their browser. */
const PATIENCE_MS = 300_000
const FAREWELL_MS = 500
const TIMED_OUT = 'Timed out waiting for authorization.'

/** What the browser shows at the end, in the language and the colours that people use. */
const completionPage = () => `<!doctype html>
<html lang="${i18n.resolvedLanguage}"><head><meta charset="utf-8"><title>Norvanta</title>
<meta name="viewport" content="width=device-width"><style>
  :root { color-scheme: light dark }
  body { display: grid; place-content: center; min-height: 100vh; box-sizing: border-box; margin: 0; padding: 2rem;
    background: light-dark(${color.bg_light}, ${color.bg_dark});
    color: light-dark(${color.primary_dark}, ${color.dark_text});
    font: 1.25rem/1.5 system-ui, sans-serif; text-align: center; text-wrap: balance }
</style></head><body><p>${i18n.t('common:mcp.oauth.complete')}</p></body></html>`

/** An answer that a sign-in hands back with the browser. */
export interface BrowserAnswer {
  readonly code: string
  /** Who gave it, where they tell. */
  readonly iss?: string
}

interface Waiting {
  readonly resolve: (answer: BrowserAnswer) => void
  readonly reject: (error: Error) => void
}

const withoutQuery = ({ origin, protocol, host, pathname }: URL): string =>
  `${origin === 'null' ? `${protocol}//${host}` : origin}${pathname}`

/** Takes what browsers bring back from sign-ins, for as long as somebody waits for it. */
export class BrowserAnswers {
  readonly #waiting = new Map<string, Waiting>()

  /** Waits for the answer that bears this state. `open` sends the person to their browser. */
  async wait(state: string, signal: AbortSignal, open: () => Promise<unknown>): Promise<BrowserAnswer> {
    signal.throwIfAborted()
    const limit = timeLimit(PATIENCE_MS)
    try {
      return await new Promise<BrowserAnswer>((resolve, reject) => {
        // The answer may be there before the browser has even opened.
        this.#waiting.set(state, { resolve, reject })
        signal.addEventListener('abort', () => reject(signal.reason), { once: true })
        limit.addEventListener('abort', () => reject(new Error(TIMED_OUT)), { once: true })
        open().catch(reject)
      })
    } finally {
      this.#waiting.delete(state)
    }
  }

  /** Whether a link to the application was the answer to a sign-in. */
  resolveOauthDeepLink(link: string): boolean {
    return URL.canParse(link) && this.#take(new URL(link), 'Deep link')
  }

  /** Takes answers at an address of this computer. Gives what ends that; the port is free again then. */
  async listen(port: number): Promise<() => Promise<void>> {
    const address = `http://localhost:${port}`
    const server = createServer(({ url = '/' }, response) => {
      const isTaken = URL.canParse(url, address) && this.#take(new URL(url, address), 'Loopback redirect')
      response.writeHead(isTaken ? 200 : 404, {
        'Content-Type': 'text/html; charset=utf-8',
        Connection: 'close',
      })
      response.end(isTaken ? completionPage() : 'Not found')
    })
    try {
      const isListening = once(server, 'listening')
      server.listen(port, '127.0.0.1')
      await isListening
    } catch (error) {
      throw new Error(
        `Could not listen on ${address} for the sign-in redirect (${(error as Error).message}). Pick a different port, or a different callback type.`,
      )
    }
    logger.info(`Listening on ${address} for the authorization redirect.`)
    return async () => {
      const isClosed = once(server, 'close')
      server.close()
      // Browsers keep connections open, and the page that says that all is done may still be on its way.
      const ending = setTimeout(() => server.closeAllConnections(), FAREWELL_MS)
      server.closeIdleConnections()
      await isClosed
      clearTimeout(ending)
    }
  }

  #take(address: URL, label: string): boolean {
    const state = address.searchParams.get('state')
    if (state === null) {
      logger.debug(`${label} carried no \`state\` param; not an OAuth redirect.`, withoutQuery(address))
      return false
    }
    const waiting = this.#waiting.get(state)
    if (!waiting) {
      logger.warn(
        `${label} \`state\` matched no in-flight request (${this.#waiting.size} pending). Ignoring.`,
        withoutQuery(address),
      )
      return false
    }
    this.#waiting.delete(state)
    const [error, code, iss] = ['error', 'code', 'iss'].map((name) => address.searchParams.get(name))
    if (error) waiting.reject(new Error(`Authorization was denied: ${error}`))
    else if (code) waiting.resolve({ code, ...(iss && { iss }) })
    else waiting.reject(new Error('Authorization response was invalid (missing code).'))
    return true
  }
}
