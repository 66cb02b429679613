import type { ZodType } from 'zod'
import type { Endpoint } from '#shared/cloud'
import { jsonReply, type Reply, type Request } from './message.ts'
import { Refusal } from './refusal.ts'

type Handler = (request: Request) => Reply | Promise<Reply>

/** Who answers what. Every area of the cloud adds its own rows. */
export class Router {
  readonly #handlers = new Map<string, Map<string, Handler>>()

  /** A page or a file. */
  on(method: 'GET' | 'POST', path: string, handler: Handler): void {
    this.#add(method, path, handler)
  }

  /** A call of the REST API; its handler sees only requests that the schema lets through. */
  answer<Body, Answer>(
    row: Endpoint<Body, Answer>,
    schema: ZodType<Body>,
    handler: (body: Body) => Answer | Promise<Answer>,
  ): void {
    this.#add(row.method, row.path, async ({ body }) => {
      const { data } = schema.safeParse(parsed(body))
      if (data === undefined) throw new Refusal('The request is incomplete.')
      return jsonReply(200, await handler(data))
    })
  }

  async handle(request: Request): Promise<Reply> {
    const isApi = request.path.startsWith('/api/')
    if (isApi && request.method === 'OPTIONS') return withCors(request, { status: 204 })
    const reply = await this.#reply(request)
    return isApi ? withCors(request, reply) : reply
  }

  #add(method: string, path: string, handler: Handler): void {
    const methods = this.#handlers.get(path) ?? new Map<string, Handler>()
    this.#handlers.set(path, methods.set(method, handler))
  }

  async #reply(request: Request): Promise<Reply> {
    const methods = this.#handlers.get(request.path)
    if (!methods) return jsonReply(404, ['There is nothing at this address.'])
    const handler = methods.get(request.method)
    if (!handler) return jsonReply(405, ['This address takes other requests.'])
    try {
      return await handler(request)
    } catch (error) {
      if (error instanceof Refusal) return jsonReply(error.status, [error.message])
      console.error(`${request.method} ${request.path} failed:`, error)
      return jsonReply(500, ['Something went wrong.'])
    }
  }
}

/** Calls bring a token of their own and never a cookie, so pages of any origin may make them. */
const withCors = ({ headers }: Request, reply: Reply): Reply => ({
  ...reply,
  headers: {
    ...reply.headers,
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE',
    'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '*',
    'Access-Control-Max-Age': '600',
  },
})

const parsed = (body: Buffer): unknown => {
  try {
    return JSON.parse(body.toString('utf8'))
  } catch {
    return undefined
  }
}
