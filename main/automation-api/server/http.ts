import type { IncomingMessage, ServerResponse } from 'node:http'
import { messageOf } from '#shared/lib'

type Headers = Readonly<Record<string, string>>

const MIB = 1024 * 1024
/** The largest request in JSON. */
export const MAX_JSON_BODY_BYTES = MIB

const typesOfStatuses: Readonly<Record<number, string>> = { 404: 'not_found', 409: 'conflict' }

/** A failure that is answered with its own status. */
export class AutomateHttpError extends Error {
  readonly status: number
  readonly type: string
  readonly headers: Headers

  constructor(
    status: number,
    message: string,
    type = typesOfStatuses[status] ?? 'invalid_request_error',
    headers: Headers = {},
  ) {
    super(message)
    this.status = status
    this.type = type
    this.headers = headers
  }
}

export const errorEnvelope = (message: string, type = 'invalid_request_error') => ({
  error: { message, type },
})

export const json = (
  response: ServerResponse,
  status: number,
  value: unknown,
  headers: Headers = {},
): void => {
  const body = JSON.stringify(value)
  response.writeHead(status, {
    'content-type': 'application/json; charset=utf-8',
    'content-length': Buffer.byteLength(body),
    'cache-control': 'no-store',
    ...headers,
  })
  response.end(body)
}

export const sendError = (response: ServerResponse, error: unknown): void => {
  const { status, type, message, headers } =
    error instanceof AutomateHttpError ? error : new AutomateHttpError(400, messageOf(error))
  json(response, status, errorEnvelope(message, type), headers)
}

/** Reads the body of a request. One that is too long is refused before its end. */
export const readRawBody = async (request: IncomingMessage, limit: number): Promise<Buffer> => {
  const chunks: Buffer[] = []
  let length = 0
  for await (const chunk of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += chunk.length
    if (length > limit) {
      // The answer would be lost with a connection that ends in the middle of the request.
      request.resume()
      throw new AutomateHttpError(413, `Request body exceeds ${Math.round(limit / MIB)} MiB`)
    }
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

export const readJsonBody = async (request: IncomingMessage): Promise<unknown> => {
  const text = (await readRawBody(request, MAX_JSON_BODY_BYTES)).toString('utf8')
  if (!text) return {}
  try {
    return JSON.parse(text)
  } catch {
    throw new AutomateHttpError(400, 'Request body is not valid JSON')
  }
}
