import { EventEmitter } from 'node:events'
import { openAsBlob, readFileSync } from 'node:fs'
import { networkInterfaces } from 'node:os'
import tls from 'node:tls'
import { fileURLToPath } from 'node:url'
import { Agent, type Dispatcher, EnvHttpProxyAgent, request, WebSocket } from 'undici'

/** Names of this computer, to which no proxy leads. */
const isThisComputer = (host: string): boolean => /^(?:(?:.*\.)?localhost|127\.[\d.]+|\[::1\])$/.test(host)

/** Whom the system trusts, which Node by itself doesn't ask. */
const systemCertificates = (): readonly string[] => {
  try {
    return [readFileSync(process.env.SSL_CERT_FILE || '/etc/ssl/certs/ca-certificates.crt', 'utf8')]
  } catch {
    return []
  }
}

let ways: { readonly straight: Dispatcher; readonly usual: Dispatcher } | undefined

/** The way to a server: the system's proxy, which the environment names here, and its certificates. */
const wayTo = ({ hostname }: URL): Dispatcher => {
  if (!ways) {
    const trust = { ca: [...tls.rootCertificates, ...systemCertificates()] }
    ways = {
      straight: new Agent({ connect: trust }),
      usual: new EnvHttpProxyAgent({ connect: trust, requestTls: trust, proxyTls: trust }),
    }
  }
  return isThisComputer(hostname) ? ways.straight : ways.usual
}

/** What the browser calls the failures that have a name of their own. */
const failures: Readonly<Record<string, string>> = {
  ECONNREFUSED: 'ERR_CONNECTION_REFUSED',
  ECONNRESET: 'ERR_CONNECTION_RESET',
  ENOTFOUND: 'ERR_NAME_NOT_RESOLVED',
  ETIMEDOUT: 'ERR_TIMED_OUT',
  UND_ERR_CONNECT_TIMEOUT: 'ERR_TIMED_OUT',
  UND_ERR_SOCKET: 'ERR_CONNECTION_CLOSED',
  DEPTH_ZERO_SELF_SIGNED_CERT: 'ERR_CERT_AUTHORITY_INVALID',
  SELF_SIGNED_CERT_IN_CHAIN: 'ERR_CERT_AUTHORITY_INVALID',
  UNABLE_TO_GET_ISSUER_CERT_LOCALLY: 'ERR_CERT_AUTHORITY_INVALID',
  UNABLE_TO_VERIFY_LEAF_SIGNATURE: 'ERR_CERT_AUTHORITY_INVALID',
}
const asNetError = (error: unknown): Error => {
  const { code = '' } = error as NodeJS.ErrnoException
  return new Error(`net::${failures[code] ?? 'ERR_FAILED'}`, { cause: error })
}

interface RequestOptions {
  readonly url?: string
  readonly method?: string
  readonly headers?: Readonly<Record<string, string | string[]>>
  readonly redirect?: 'follow' | 'error' | 'manual'
}

class ClientRequest extends EventEmitter {
  readonly #options: RequestOptions
  readonly #control = new AbortController()

  constructor(options: RequestOptions | string) {
    super()
    this.#options = typeof options === 'string' ? { url: options } : options
  }

  end(body?: string | Buffer): this {
    const { url = '', method = 'GET' } = this.#options
    this.#send(new URL(url), method as Dispatcher.HttpMethod, body).catch((error: unknown) => {
      if (!this.#control.signal.aborted) this.emit('error', error)
    })
    return this
  }

  abort(): void {
    this.#control.abort()
  }

  async #send(url: URL, method: Dispatcher.HttpMethod, body?: string | Buffer): Promise<void> {
    const { headers, redirect = 'follow' } = this.#options
    const { signal } = this.#control
    const answer = await request(url, { method, headers, body, signal, dispatcher: wayTo(url) }).catch(
      (error: unknown) => Promise.reject(asNetError(error)),
    )
    const { statusCode, headers: told } = answer
    if (statusCode < 300 || statusCode > 399 || !told.location) {
      this.emit('response', Object.assign(answer.body, { statusCode, statusMessage: '', headers: told }))
      return
    }
    await answer.body.dump()
    const next = new URL(String(told.location), url)
    const keepsMethod = method === 'GET' || method === 'HEAD' || statusCode === 307 || statusCode === 308
    this.emit('redirect', statusCode, keepsMethod ? method : 'GET', next.href, told)
    if (redirect !== 'follow') throw new Error('Redirect was cancelled')
    await (keepsMethod ? this.#send(next, method, body) : this.#send(next, 'GET'))
  }
}

interface SocketOptions {
  readonly headers?: Record<string, string>
  readonly protocols?: string | string[]
}

class HostWebSocket extends WebSocket {
  constructor(url: string, { headers, protocols }: SocketOptions = {}) {
    super(url, { headers, protocols, dispatcher: wayTo(new URL(url)) })
  }
}

const fetchFile = async (url: string): Promise<Response> => {
  const file = await openAsBlob(fileURLToPath(url)).catch(() => undefined)
  if (!file) throw new Error('net::ERR_FILE_NOT_FOUND')
  return new Response(file)
}

/** The network, seen from the application's processes. */
export const net = {
  fetch: (input: string | Request, init?: RequestInit): Promise<Response> => {
    const url = typeof input === 'string' ? input : input.url
    return url.startsWith('file:') ? fetchFile(url) : fetch(input, init)
  },

  request: (options: RequestOptions | string) => new ClientRequest(options),
  WebSocket: HostWebSocket,

  /** Whether there is any network at all; this computer alone counts, as its cloud may run on it. */
  isOnline: (): boolean =>
    Object.values(networkInterfaces()).some((addresses) => (addresses?.length ?? 0) > 0),

  get online(): boolean {
    return net.isOnline()
  },
}
