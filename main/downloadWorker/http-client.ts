import http, { type ClientRequest, type IncomingMessage, type OutgoingHttpHeaders } from 'node:http'
import https from 'node:https'
import tls from 'node:tls'

const MAX_REDIRECTS = 10
const SILENCE_LIMIT_MS = 30_000
/** How often it is looked for new data until the line counts as quiet. */
const SILENT_LOOKS = 10

/** How a server's certificate fails that only the operating system knows, such as that of a company's proxy. */
const trustErrors = new Set([
  'UNABLE_TO_GET_ISSUER_CERT_LOCALLY',
  'UNABLE_TO_GET_ISSUER_CERT',
  'UNABLE_TO_VERIFY_LEAF_SIGNATURE',
  'SELF_SIGNED_CERT_IN_CHAIN',
  'DEPTH_ZERO_SELF_SIGNED_CERT',
  'CERT_UNTRUSTED',
])

export const isCertTrustError = (error: unknown): boolean =>
  trustErrors.has((error as NodeJS.ErrnoException | null)?.code ?? '')

/** The certificates that the operating system trusts. Older versions of Node can't read them. */
const readSystemCertificates = (): readonly string[] => {
  const { getCACertificates } = tls as { getCACertificates?: (kind: 'system') => string[] }
  try {
    return getCACertificates?.('system') ?? []
  } catch {
    return []
  }
}

/** Asks for files, and follows where servers send it. */
export class HttpClient {
  readonly #systemCertificates: () => readonly string[]
  readonly #silenceLimitMs: number
  #agent: https.Agent | undefined

  constructor(systemCertificates = readSystemCertificates, silenceLimitMs = SILENCE_LIMIT_MS) {
    this.#systemCertificates = systemCertificates
    this.#silenceLimitMs = silenceLimitMs
  }

  /** From now on also trusts whom the operating system does. False when that changes nothing. */
  trustSystemCertificates(): boolean {
    if (this.#agent) return false
    const certificates = this.#systemCertificates()
    if (certificates.length === 0) return false
    this.#agent = new https.Agent({ ca: [...tls.rootCertificates, ...certificates] })
    return true
  }

  /** Gives the answer that isn't a redirect, whatever its status. */
  async get(url: URL, headers: OutgoingHttpHeaders, signal: AbortSignal): Promise<IncomingMessage> {
    let address = url
    for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
      const answer = await this.#send(address, headers, signal)
      const { statusCode = 0, headers: told } = answer
      if (statusCode < 300 || statusCode > 399 || !told.location) return answer
      answer.resume()
      const next = new URL(told.location, address)
      // Models and programs would come over a line on which anybody can change them.
      if (address.protocol === 'https:' && next.protocol !== 'https:')
        throw new Error('The server leads to an address that isn’t safe')
      address = next
    }
    throw new Error('Too many redirects')
  }

  #send(url: URL, headers: OutgoingHttpHeaders, signal: AbortSignal): Promise<IncomingMessage> {
    return new Promise((resolve, reject) => {
      const options = { headers, signal }
      const request =
        url.protocol === 'https:'
          ? https.get(url, { ...options, agent: this.#agent }, resolve)
          : http.get(url, options, resolve)
      this.#endWhenQuiet(request)
      request.on('error', reject)
    })
  }

  /**
   * Also when the answer goes quiet half-way. Looks are counted, not time: what came while this process stood still
   * is read after the first of them.
   */
  #endWhenQuiet(request: ClientRequest): void {
    let [bytesRead, looks] = [0, 0]
    const timer = setInterval(() => {
      const now = request.socket?.bytesRead ?? 0
      looks = now === bytesRead ? looks + 1 : 0
      bytesRead = now
      if (looks === SILENT_LOOKS) request.destroy(new Error('HTTP request timeout'))
    }, this.#silenceLimitMs / SILENT_LOOKS)
    request.once('close', () => clearInterval(timer))
  }
}
