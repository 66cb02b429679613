import type { IncomingHttpHeaders } from 'node:http'
import { Readable } from 'node:stream'

export interface OutsideRequest {
  readonly method?: string
  readonly headers?: Readonly<Record<string, string>>
  readonly body?: Uint8Array | undefined
  /** Without it a redirect is the answer. */
  readonly followsRedirects?: boolean
  readonly signal?: AbortSignal
}

/** What a server answers. Whoever destroys it ends the request. */
export type OutsideAnswer = Readable & {
  readonly statusCode: number
  readonly statusMessage: string
  readonly headers: IncomingHttpHeaders
}

/**
 * Asks a server for something in the way in which a browser would. In the networks of companies and hospitals
 * only Electron finds the way out: it knows the system's proxy, signs in there, and trusts whom the system trusts.
 * Node knows none of that, and is right for the programs of this computer alone.
 */
export const askOutside = async (
  url: string,
  { method = 'GET', headers = {}, body, followsRedirects = false, signal }: OutsideRequest = {},
): Promise<OutsideAnswer> => {
  // biome-ignore lint/style/noRestrictedImports: Electron's network is what workers have of it.
  const { net } = await import('electron')
  signal?.throwIfAborted()
  return new Promise((resolve, reject) => {
    const request = net.request({
      url,
      method,
      headers: { ...headers },
      redirect: followsRedirects ? 'follow' : 'manual',
      // Nothing of what people do in Norvanta's windows goes along, and nothing old comes back.
      credentials: 'omit',
      cache: 'no-store',
    })
    let answer: OutsideAnswer | undefined
    const abort = () => {
      reject(signal?.reason)
      answer?.destroy(signal?.reason)
      request.abort()
    }
    signal?.addEventListener('abort', abort, { once: true })
    request.on('redirect', (statusCode, _method, location, told) => {
      if (followsRedirects) return
      const facts = { statusCode, statusMessage: '', headers: { ...asHeaders(told), location } }
      resolve(Object.assign(Readable.from([]), facts))
    })
    request.on('response', (response) => {
      answer = response as unknown as OutsideAnswer
      // It may still break when nobody reads it any more.
      answer.on('error', () => {})
      answer.once('close', () => {
        signal?.removeEventListener('abort', abort)
        request.abort()
      })
      resolve(answer)
    })
    // Also when a redirect isn't followed, which has been answered by then.
    request.on('error', reject)
    request.end(body && Buffer.from(body))
  })
}

const asHeaders = (told: Readonly<Record<string, string | readonly string[]>>): IncomingHttpHeaders =>
  Object.fromEntries(Object.entries(told).map(([name, values]) => [name.toLowerCase(), String(values)]))
