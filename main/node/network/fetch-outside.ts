import { ReadableStream } from 'node:stream/web'
import { askOutside } from './ask-outside.ts'

/** Answers that have no body, by their status. */
const withoutBody = [204, 205, 304]

/** `fetch` for what lies outside of this computer. Electron's own can't tell where a redirect leads. */
export const fetchOutside = async (
  address: string | URL | Request,
  init?: RequestInit,
): Promise<Response> => {
  const request = new Request(address, init)
  const answer = await askOutside(request.url, {
    method: request.method,
    headers: Object.fromEntries(request.headers),
    body: request.body ? new Uint8Array(await request.arrayBuffer()) : undefined,
    followsRedirects: request.redirect === 'follow',
    signal: request.signal,
  })
  const { statusCode: status, statusMessage: statusText } = answer
  const headers = new Headers()
  for (const [name, values = []] of Object.entries(answer.headers))
    for (const value of [values].flat()) headers.append(name, value)
  if (!withoutBody.includes(status) && request.method !== 'HEAD') {
    const body = ReadableStream.from(answer)
    return new Response(body as ConstructorParameters<typeof Response>[0], { status, statusText, headers })
  }
  answer.destroy()
  return new Response(null, { status, statusText, headers })
}
