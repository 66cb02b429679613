import { Agent, fetch, type Response } from 'undici'
import type { LlamaEndpoint } from '#shared/models'

const TOLD_CHARACTERS = 300

/**
 * The server may read for minutes before it answers, which is longer than connections wait by themselves. None is
 * kept for the next request: the server may be another one by then.
 */
const connections = new Agent({ headersTimeout: 0, bodyTimeout: 0, pipelining: 0 })

const headersOf = ({ apiKey }: LlamaEndpoint) => ({
  'Content-Type': 'application/json',
  Authorization: `Bearer ${apiKey}`,
})

/** Texts are cut at a length, which may leave half of a character: no server takes a request with one in it. */
const withWholeCharacters = (_name: string, value: unknown): unknown =>
  typeof value === 'string' ? value.replace(/\p{Surrogate}/gu, '\uFFFD') : value

export const postToServer = (
  endpoint: LlamaEndpoint,
  path: string,
  body: object,
  signal?: AbortSignal,
): Promise<Response> =>
  fetch(`http://${endpoint.host}:${endpoint.port}${path}`, {
    method: 'POST',
    headers: headersOf(endpoint),
    body: JSON.stringify(body, withWholeCharacters),
    dispatcher: connections,
    ...(signal && { signal }),
  })

export const getFromServer = (
  endpoint: LlamaEndpoint,
  path: string,
  signal?: AbortSignal,
): Promise<Response> =>
  fetch(`http://${endpoint.host}:${endpoint.port}${path}`, {
    headers: headersOf(endpoint),
    dispatcher: connections,
    ...(signal && { signal }),
  })

/** What a request failed with that the server refused. */
export const refusalOf = async (response: Response): Promise<Error> => {
  const answer = await response.text().catch(() => '')
  return new Error(`llama-server responded ${response.status}: ${answer.slice(0, TOLD_CHARACTERS)}`)
}
